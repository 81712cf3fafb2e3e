import { hostedFile } from '@/service/addresses'
import { htmlCall, serviceCall } from '@/service/call'
import { readerFields } from '@/service/session'
import { exactTime } from '@/utils/dates'
import { delHtmlTag, given } from '@/utils/util'

export interface Notice {
  id: string
  /** Title, body (HTML) and time of registration. */
  bt?: string
  nr?: string
  djsj?: string
  /** The author's photo, department and name. */
  djygtp?: string
  djbmmc?: string
  djygxm?: string
  /** Kind, and "1" for what is pinned. */
  lb?: string
  sfzd?: string
}

/** What the notices are asked for by; `gjzlx`: "bt" the keyword stands in the title, "nr" in the body. */
export const noticeFilters = {
  lb: '',
  fl: '',
  gjzlx: 'bt',
  gjz: '',
  rqlx: '',
  kssj: '',
  jssj: '',
  bmbh: '',
}

/** One page of the notices, pinned ones first. */
export const GetGgtzListFv = (filters: typeof noticeFilters, PageNo: number, PageSize = 10) =>
  serviceCall<Notice[]>('GetGgtzListFv', { ...readerFields(), ...filters, PageNo, PageSize })

/** A notice ready to be shown. */
export function noticeRow(sent: Notice) {
  const notice = given(sent)
  return {
    ...notice,
    text: delHtmlTag(notice.nr),
    djsj: exactTime(notice.djsj),
    photo: hostedFile(notice.djygtp),
  }
}

/** What the page of a notice is opened with. */
export const noticeQuery = ({ id, bt, djbmmc, djygxm, lb, sfzd, djsj }: Notice) => ({
  strId: id,
  bt,
  djbmmc,
  djygxm,
  lb,
  sfzd,
  djsj,
})

/** The body of a notice as the home page shows it, as HTML. */
export const GetXwggXqNr = (strId: string) =>
  htmlCall('GetXwggXqNr', { ...readerFields(), strLx: 'xwgg', strId })
