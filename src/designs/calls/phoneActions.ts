import { usePage } from '@/framework/pages'
import { copyText } from '@/phone/clipboard'
import { dial, writeTextMessage } from '@/phone/dial'

/** What can be done with a phone number that stands on a page. */
export function usePhoneActions() {
  const page = usePage()
  return {
    dial,
    writeTextMessage,

    async copy(number: string) {
      const copied = await copyText(number).then(
        () => true,
        () => false,
      )
      if (copied) page.say('电话已复制！', 1500, '')
    },
  }
}
