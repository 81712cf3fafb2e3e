import { usePage } from '@/framework/pages'
import { copyText } from '@/phone/clipboard'

/** Copies what the user reads of the `RichText` in an element, in the lines in which it is shown. */
export function useCopyRead() {
  const page = usePage()
  return (element: HTMLElement) => {
    const text = element.querySelector<HTMLElement>('.rich-text')?.innerText.trim()
    if (!text) return
    copyText(text.replaceAll('\u00a0', ' ')).then(
      () => page.say('内容已复制,赶紧分享吧！', 1500, ''),
      () => page.say('复制失败', 1500, ''),
    )
  }
}
