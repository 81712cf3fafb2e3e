import type { LinkedObject } from '@/designs/company/linkedObject'
import type { ShownField } from '@/designs/detail/fields'
import { type Attachment, storedAttachment } from '@/designs/media/attachments'
import { momentsOf } from '@/designs/parts/timeline'
import { listOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { shortTime } from '@/utils/dates'
import { cleanText, given } from '@/utils/util'
import { type Application, type ReviewNode, reviewStep } from './approvals'

/** What was filled in. Of a linked record or customer the value is its number, and its category stands in `bdlb`. */
interface Field extends Omit<LinkedObject, 'bdlb' | 'bdbh'> {
  zdmc: string
  zdvalue?: string
  /** Length of label and value together; "1": a date. */
  zdmclength?: string
  sfrq?: string
  bdlb?: string
  newbdmc?: string
}

interface StoredApplication extends Application {
  /** Who entered it, and when. */
  djrmc?: string
  djbmmc?: string
  djsj?: string
  /** The short fields, the long texts and the attachments. */
  glzdxwb?: Field[]
  glzddwb?: Field[]
  glfjdt?: { wjlj?: string; wjmc?: string }[]
}

export const GetWdsqXqFv = (strId: string) =>
  serviceCall<StoredApplication[]>('GetWdsqXqFv', { ...loginFields(), strId })

/** A field ready to be shown, with the object that it leads to. */
export interface ApplicationField extends ShownField {
  link?: LinkedObject
  /** The name of the object's kind; is it shown, too? */
  kind?: string
  showsKind?: boolean
}

function shortField(sent: Field) {
  const { zdmc = '', zdvalue = '', zdmclength, sfrq, newbdmc: kind, ...linked } = given(sent)
  const { bdlb, gldxnr } = linked
  const value = cleanText(bdlb ? gldxnr : zdvalue)
  const isShort = Number(zdmclength) <= 10 || (sfrq === '1' && zdmc.length <= 5)
  const size = isShort ? 'half' : 'line'
  const link = bdlb && value ? { ...linked, bdlb, bdbh: zdvalue, gldxnr: value } : undefined
  return { label: zdmc, value, size, kind, link } satisfies ApplicationField
}

const person = (label: string, value = ''): ShownField => ({
  label,
  value,
  size: value.length > 7 ? 'line' : 'half',
})

/** A review as the detail shows it; the user may be the one to decide it. */
function detailStep({ sfsh, bshqx1, bshqx2, bshqx3, bshqx4, bshqx5, ...node }: ReviewNode) {
  const mayReview = [bshqx1, bshqx2, bshqx3, bshqx4, bshqx5].includes('True')
  return { ...reviewStep({ sfsh, ...node }), mayReview, current: mayReview && !!node.yjjy }
}
export type DetailStep = ReturnType<typeof detailStep>

/** Pictures are seen here, all else is for the phone's own programs. */
function attachment({
  wjlj,
  wjmc: name = '',
}: {
  wjlj?: string
  wjmc?: string
}): Attachment & { name: string } {
  const file = storedAttachment(wjlj)
  return { ...file, name, kind: file.kind === 'picture' ? 'picture' : 'other' }
}

export function applicationDetail(sent: StoredApplication) {
  const application = given(sent)
  const { sqrmc = '', sqbmmc = '', sqsj, djrmc, djbmmc, djsj, bdlb, bdbh, newbdid, newbdmc } = application
  const gldxnr = cleanText(application.gldxnr)
  const registration: ApplicationField[] = [
    person('登记部门', djbmmc),
    person('申请部门', sqbmmc),
    person('登记人', djrmc),
    person('申请人', sqrmc),
    { label: '登记时间', value: shortTime(djsj), size: 'line' },
    { label: '申请时间', value: shortTime(sqsj), size: 'line' },
  ]
  if (newbdmc)
    registration.push({
      label: '关联对象',
      value: gldxnr,
      size: 'line',
      kind: newbdmc,
      showsKind: true,
      link: gldxnr ? { bdlb, bdbh, newbdid, gldxnr, sfygj: '0', sfytx: '0' } : undefined,
    })
  return {
    ...application,
    begun: `${sqbmmc}：${sqrmc}于${shortTime(sqsj)} 发起申请`,
    moments: momentsOf(application.glsfsh, listOf(application.gllclist).map(detailStep), step => step),
    fields: [
      ...listOf(application.glzdxwb).map(shortField),
      ...listOf(application.glzddwb).map(({ zdmc, zdvalue }): ApplicationField => ({
        label: zdmc,
        value: cleanText(zdvalue),
        size: 'block',
      })),
    ],
    attachments: listOf(application.glfjdt).map(attachment),
    registration,
    /** Only the applicant, and only while it is under review. */
    mayAddFiles: (application.sfsh || '0') === '0' && application.sqrbh === session.dlygbh,
  }
}
