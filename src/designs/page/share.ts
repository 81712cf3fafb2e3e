import { type Query, usePage } from '@/framework/pages'
import { type Link, shareLink } from '@/phone/share'
import { session } from '@/service/session'
import { settings } from '@/settings'

/**
 * Offers a link to the apps that the phone can share with, and says how it went:
 *
 *   const share = useShare()
 *   share({ title: note.bt, url: publicPage('aibjlist', note.id) })
 *
 * True once it has been shared, or copied for that.
 */
export function useShare({ failed = '分享失败' } = {}) {
  const page = usePage()
  return async (link: Link) => {
    if (!link.url) {
      page.say('没有可分享的链接', 2000, '')
      return false
    }
    try {
      const outcome = await shareLink(link)
      if (outcome === 'shared') page.say('分享成功', 2000, '✓')
      if (outcome === 'copied') page.ask('链接已复制到剪贴板，请粘贴到微信中分享', '分享提示', '知道了', '')
      return outcome !== 'cancelled'
    } catch {
      page.say(failed, 2000, '')
      return false
    }
  }
}

/** The public page of each kind of shared record, and the name under which it takes the record's id. */
const pages = new Map([
  ['AIlsjlXq', ['aijlxq_xcx.html', 'id']],
  ['ykgllist', ['ykxx_bdfx_xcx.html', 'fxid']],
  ['aibjlist', ['aibjxq.aspx', 'id']],
])

/** For records of a form, by the form's display type. */
const recordPages = new Map([
  ['1', ['znbd_zdtpxq.html', 'jlid']],
  ['2', ['znbd_fyxq.html', 'jlid']],
  ['4', ['znbd_fwbxq.aspx', 'jlid']],
  ['5', ['znlist_csxq.aspx', 'id']],
  ['6', ['znlist_czxq.aspx', 'id']],
])

/**
 * The public page of a record of the signed-in user's company: "znjldetail" a record of a form, with the form's display
 * type, "ykgllist" an appointment, "aibjlist" an AI note, "AIlsjlXq" an AI conversation. `ygid` is who shares it.
 */
export const publicPage = (ymly: string, id: string, { ygid = session.dlygbh, wzxqyxs = '' } = {}) =>
  shareAddress({ ymly, strDbid: session.dbid, ygid, jlid: id, strId: id, wzxqyxs })

/** The address that a share card stands for; empty for a kind that isn't known, and for a card that was cut off. */
export function shareAddress({
  ymly = '',
  strDbid = '',
  ygid = '',
  jlid = '',
  strId = '',
  wzxqyxs = '',
}: Query) {
  const ofRecord = ymly === 'znjldetail'
  const page = ofRecord ? (recordPages.get(wzxqyxs) ?? ['znxq_xcx.html', 'jlid']) : pages.get(ymly)
  const record = ofRecord ? jlid : strId
  if (!page || !record) return ''
  const [path, id] = page
  const query = new URLSearchParams({
    webappper: `webapp${strDbid}`,
    [id!]: record,
    ygid,
    // Keeps an older copy of the page from being shown.
    sjs: String(Math.ceil(Math.random() * 10000) || 1),
    ly: 'xcx',
  })
  return `${settings.shareWebHost}/doruz/${path}?${query}#wechat_redirect`
}
