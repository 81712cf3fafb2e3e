import { type Attachment, storedAttachment } from '@/designs/media/attachments'
import { useFileUploads } from '@/designs/media/fileUploads'
import { GetTpztByIdFv, useThemes } from '@/designs/media/themes'
import { useUploads } from '@/designs/media/uploader'
import { listOf, serviceCall, singleRow } from '@/service/call'
import { loginFields } from '@/service/session'
import { AddImageForAndroidFv } from '@/service/upload'
import { isOn } from '@/utils/flag'
import { cleanText } from '@/utils/util'
import { pictureFile } from './slots'

/** What is stored of a step's handling. */
interface Handling {
  /** "0" open, "1" completed, "2" it has ended the process. */
  sfwc?: string
  bz?: string
  /** "0" = not approved. */
  sfsh?: string
  /** "1" = it collects pictures, and files. */
  xsctp?: string
  xscwj?: string
  twbatplist?: { ID: string; tplj?: string; tpmc?: string }[]
  twbafjlist?: { id: string; wjlj?: string; wjmc?: string }[]
}

export const GetLcjdXxByIdFv = (strId: string) =>
  serviceCall<Handling[]>('GetLcjdXxByIdFv', { ...loginFields(), strId })

/** A stored picture or file of a step, under the name of its slot. */
export interface StepFile extends Attachment {
  id: string
  name?: string
}

/** By the number that is sent for them. */
export const states = ['标为未处理', '已完成', '终止流程']

/** What the form shows and changes. */
export const handlingDraft = ({ sfwc = '0', bz = '', sfsh, xsctp, xscwj, ...stored }: Handling) => ({
  state: states[Number(sfwc)] ?? '',
  bz,
  remark: cleanText(bz),
  isApproved: !isZero(sfsh),
  pictures: isOn(xsctp) && {
    stored: listOf(stored.twbatplist).map(({ ID: id, tplj, tpmc: name }): StepFile => ({
      ...pictureFile(tplj),
      id,
      name,
    })),
  },
  files: isOn(xscwj) && {
    stored: listOf(stored.twbafjlist).map(({ id, wjlj, wjmc: name }): StepFile => ({
      ...storedAttachment(wjlj),
      id,
      name,
    })),
  },
})

/** An untouched remark goes back exactly as it came. */
export const sentRemark = ({ bz, remark }: { bz: string; remark: string }) =>
  remark === cleanText(bz) ? bz : remark

/** Numbers may come as an empty text, which counts as 0; any other text doesn't. */
const isZero = (number = '') => Number(number) === 0

/** Why a step can't be changed any more, if so. */
export function lockOf({ nshsl, strSfsh }: { nshsl?: string; strSfsh?: string }) {
  if (!isZero(nshsl)) return '后续进度节点已经生效，本节点无法变更！'
  return isZero(strSfsh) ? '' : '当前节点已经审核，无法再变更！'
}

/** Lets the user choose a slot before files are picked for it. */
function useSlots(noun: string, category: '30' | '30fj', strId: string) {
  const themes = useThemes(`选择${noun}名称`, () => GetTpztByIdFv(category, strId))
  let slot = ''
  return {
    /** What each picked file keeps. */
    details: () => ({ slot }),
    async choose(pick: () => Promise<void>) {
      const chosen = await themes.choose()
      if (chosen === undefined) return
      slot = chosen
      await pick()
    },
  }
}

/** A step's pictures, or its files: the same one may be sent as both. */
const storedIn = async (list: 'twbatplist' | 'twbafjlist', strId: string) =>
  singleRow(await GetLcjdXxByIdFv(strId), step => step[list])

export function useStepPictures(strBdbh: string) {
  const { details, choose } = useSlots('图片', '30', strBdbh)
  const uploads = useUploads({ details, progress: percent => `图上传进度${percent}%` })
  return {
    uploads,
    add: () => choose(uploads.pick),
    store: () =>
      uploads.store(
        ({ file, slot }, progress) =>
          AddImageForAndroidFv(file, { strBdlb: '30', strBdbh, strTpmc: slot }, progress),
        () => storedIn('twbatplist', strBdbh),
      ),
  }
}

export function useStepFiles(strBdbh: string) {
  const { details, choose } = useSlots('文件', '30fj', strBdbh)
  const { uploads, send } = useFileUploads({ max: Infinity, details })
  return {
    uploads,
    add: () => choose(uploads.pick),
    store: () =>
      uploads.store(
        ({ file, slot }, progress) => send(file, { strBdlb: '30', strBdbh }, slot, progress),
        () => storedIn('twbafjlist', strBdbh),
      ),
  }
}
