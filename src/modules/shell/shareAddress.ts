import type { Query } from '@/framework/pages'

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

/** The address that a share card stands for; empty for a kind that isn't known. */
export function shareAddress(
  { ymly = '', strDbid = '', ygid = '', jlid = '', strId = '', wzxqyxs = '' }: Query,
  host: string,
) {
  const ofRecord = ymly === 'znjldetail'
  const page = ofRecord ? (recordPages.get(wzxqyxs) ?? ['znxq_xcx.html', 'jlid']) : pages.get(ymly)
  if (!page) return ''
  const [path, id] = page
  const query = new URLSearchParams({
    webappper: `webapp${strDbid}`,
    [id!]: ofRecord ? jlid : strId,
    ygid,
    // Keeps an older copy of the page from being shown.
    sjs: String(Math.ceil(Math.random() * 10000) || 1),
    ly: 'xcx',
  })
  return `${host}/doruz/${path}?${query}#wechat_redirect`
}
