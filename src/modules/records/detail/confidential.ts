/*
 * Guards the hidden values of a record and the calls to its numbers. Both ways ask the service
 * first, give up if the user has left the page meanwhile, and then go on, open the follow-up page
 * or say why not. The view reads `revealed` and passes the number to call.
 */
import { computed, reactive, shallowRef } from 'vue'
import type { Loading } from '@/designs/page/loading'
import { openPage, usePage } from '@/framework/pages'
import { noReply } from '@/service/call'
import { NewCallBack_HwFv, privacyCall } from '@/service/privacyCall'
import { isOn } from '@/utils/flag'
import { GetBdysbhQzgjFv, type RecordAddress, type RecordDetail, ZnjlCkbmFv } from './detail'

/**
 * What a record hides, and calls through the switchboard. Before either the service may demand a follow-up: its page
 * then opens first.
 */
export function useConfidential(detail: Loading<RecordDetail>, record: RecordAddress) {
  const page = usePage()
  const { strBdlb, strBdbh } = record
  /** The fields whose values were shown; those that are loaded later are hidden again. */
  const revealed = shallowRef<RecordDetail['znjlzdxx']>()
  // Keeps the loaded section itself rather than a flag. `revealed` compares it with the present
  // one, so a reload hides the values without any reset.
  const show = () => (revealed.value = detail.value?.znjlzdxx)

  const followUpFirst = (query: object) => openPage('/packageB/pages/Khxx/GjAddQz/GjAddQz', { ...query })

  return reactive({
    revealed: computed(() => !!revealed.value && revealed.value === detail.value?.znjlzdxx),
    show,

    async reveal() {
      const answer = await page.during('加载中...', ZnjlCkbmFv(record))
      if (!page.onTop) return
      if (answer === 'allowed') show()
      else if (answer === 'followUpFirst') followUpFirst({ strBmcklx: '6', strBdlb, strBdbh })
      else page.say(answer.refusal)
    },

    async call(number: string) {
      // Needs a loaded detail; before that, taking it apart throws.
      const { yhbdxx } = detail.value!
      if (!yhbdxx || !isOn(yhbdxx.yhbd_hw)) return page.say('用户暂没有开通隐号拨打权限')
      const call = privacyCall(yhbdxx, record, number)
      const { code, message } = await page.during('加载中...', GetBdysbhQzgjFv(record))
      if (!page.onTop) return
      // Has to come before the next check, where a lost reply would pass for a demand to write a
      // follow-up.
      if (code === noReply) return page.say(message)
      if (code !== '1000') return followUpFirst({ strBmcklx: '4', ...call })
      await page.during('加载中...', NewCallBack_HwFv(call))
    },
  })
}

export type Confidential = ReturnType<typeof useConfidential>
