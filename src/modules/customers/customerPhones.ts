import { computed, reactive } from 'vue'
import { usePhoneActions } from '@/designs/calls/phoneActions'
import { openPage, usePage } from '@/framework/pages'
import { noReply } from '@/service/call'
import { NewCallBack_HwFv, privacyCall } from '@/service/privacyCall'
import { session } from '@/service/session'
import { isOn } from '@/utils/flag'
import {
  addressOf,
  type ContactRow,
  GetDhYhQzgjFv,
  type GuardedAction,
  type KhxxDetail,
  NewCallBackFv,
  WriteZyrzFv,
} from './customerDetail'

/**
 * What the user may see of a customer's phones, and the calls. Before the contacts' numbers are shown or changed, and
 * before calls through the call service, the service may demand a follow-up: its page then opens first, and what
 * was asked for happens when the user comes back from it.
 */
export function useCustomerPhones(current: () => KhxxDetail) {
  const page = usePage({ isshowphone: false, isyhbddh: false, yhbddh: '' })
  const { dial, copy } = usePhoneActions()
  const refuse = (right: string) => page.say(`用户没有${right}权限`)

  /** While somebody has locked the customer, nobody else sees its phones or calls through the service. */
  const unlocked = computed(() => !isOn(current().sfsd) || current().sdrbh === session.dlygbh)
  const mayReveal = computed(() => isOn(current().ckdhqx) && unlocked.value)
  const callService = computed(() => {
    const { yhbdqx, yhbdsz, zt, yhbdxx } = current()
    const open = isOn(yhbdqx) && unlocked.value && !(yhbdsz ?? '').split(',').includes(zt ?? '')
    return open && yhbdxx ? yhbdxx : undefined
  })

  /** Does what the user asked for, or opens the follow-up page when the service wants a follow-up before it. */
  async function guarded(action: GuardedAction, go: () => unknown, followUpFirst: () => unknown) {
    const { code, message } = await page.during('加载中...', GetDhYhQzgjFv(current(), action))
    if (!page.onTop) return
    if (code === noReply) return page.say(message)
    if (code === '1000') go()
    else followUpFirst()
  }

  const openFollowUp = (strBmcklx: GuardedAction, query: object) =>
    openPage('/packageB/pages/Khxx/GjAddQz/GjAddQz', { strBmcklx, ...addressOf(current()), ...query })

  /** Gets a number for a relay call and hands it on. */
  async function relay(yhbddh: string, use: (number: string) => void) {
    const { code, message, value } = await page.during('加载中...', NewCallBackFv(current(), yhbddh))
    if (!page.onTop) return
    if (code === noReply) return page.say(message)
    if (code === '1000' && value) use(value)
    else page.say('隐号号码未开启')
  }

  const calls = {
    relay: (number: string) => relay(number, dial),
    privacy: (number: string) => void page.during('加载中...', NewCallBack_HwFv(callTo(number))),
  }
  /** The call that waits for a follow-up. */
  let waiting: keyof typeof calls = 'relay'

  const callTo = (number: string) => privacyCall(current().yhbdxx ?? {}, addressOf(current()), number)

  page.onShow(() => {
    if (!page.fields.isyhbddh) return
    page.fields.isyhbddh = false
    calls[waiting](page.fields.yhbddh)
  })

  return reactive({
    mayReveal,
    /** What the call service offers for this customer. */
    relayCalls: computed(() => isOn(callService.value?.yhbd2)),
    privacyCalls: computed(() => isOn(callService.value?.yhbd_hw)),
    /** The contacts' numbers are shown in full; the customer's own is. */
    isshowphone: computed(() => page.fields.isshowphone),
    isshowdh: false,
    copy,
    dial,

    /** "查看电话": shows the contacts' numbers, or hides them again. */
    checkphone() {
      if (!mayReveal.value) return refuse('查看电话')
      if (page.fields.isshowphone) return (page.fields.isshowphone = false)
      guarded(
        '1',
        () => {
          page.fields.isshowphone = true
          WriteZyrzFv(current())
        },
        () => openFollowUp('1', { cklx: 'ckdh', strId: '' }),
      )
    },

    /** "新增电话" */
    AddPhone() {
      if (!isOn(current().xzdhqx)) return refuse('新增电话')
      openPage('/packageB/pages/Khxx/LxrAdd/LxrAdd', addressOf(current()))
    },

    EditPhone({ id: strId }: ContactRow) {
      const { xgdhqx, ckdhqx } = current()
      if (!isOn(xgdhqx) || !isOn(ckdhqx)) return refuse('修改电话')
      guarded(
        '1',
        () => openPage('/packageB/pages/Khxx/LxrUpdate/LxrUpdate', { strId, ...addressOf(current()) }),
        () => openFollowUp('1', { cklx: 'xgdh', strId }),
      )
    },

    /** "拨号" */
    callme(number: string) {
      if (isOn(current().ckdhqx)) dial(number)
      else refuse('拨打电话')
    },

    /** "隐号": the phone dials a number that leads to the asked one. */
    Yhcallme(yhbddh: string) {
      guarded(
        '3',
        () => calls.relay(yhbddh),
        () => {
          waiting = 'relay'
          relay(yhbddh, fhphone => openFollowUp('3', { yhbddh, fhphone }))
        },
      )
    },

    /** "隐号": the service rings the user's phone and connects the other one. */
    YhHWcallme(yhbddh: string) {
      guarded(
        '4',
        () => calls.privacy(yhbddh),
        () => {
          waiting = 'privacy'
          openFollowUp('4', callTo(yhbddh))
        },
      )
    },
  })
}

export type CustomerPhones = ReturnType<typeof useCustomerPhones>
