import { ref } from 'vue'
import { storedPicture } from '@/designs/media/storedPictures'
import { useLoading } from '@/designs/page/loading'
import type { Section } from '@/designs/records/records'
import type { Query } from '@/framework/pages'
import { globalData } from '@/globalData'
import { addressUnder } from '@/service/addresses'
import { answered, type Reply, rowsIn, rowsOf, serviceCall } from '@/service/call'
import { unaskedLogin } from '@/service/session'
import { cleanText } from '@/utils/util'

/*
 * What customers see of records and topics that employees share with them. They have no login: the address names the
 * company and who shares it, and each reply says where its files lie.
 */

/** A text for each name: of the fields of a form, or of what is known about a flat. */
export type Texts = Partial<Record<string, string>>

/** A record as it is shared. */
export interface SharedRecord {
  strTpurl?: string
  /** Name, phone and photo of whom to ask. */
  djrmc?: string
  djrdh?: string
  djrzstp?: string
  /** When a flat was entered and last changed. */
  djsj?: string
  xgsj?: string
  /** Its fields, or what is known about a flat; `message` holds titles and figures, see `headOf`. */
  znjlzdxx?: { message?: string; value?: Texts[] }
  /** Its pictures; those of a flat come with their themes, and stand in `value2`. */
  znjltpxx?: Section<SharedFile> & { value2?: SharedFile[] }
  znjlfjxx?: Section<{ wjlj?: string }>
  /** What else is on offer in the flat's estate. */
  znjltxqfy?: Section<Texts>
}

interface SharedFile {
  tplj?: string
  /** Name of a theme. */
  tpmc?: string
}

const operations: Partial<Record<string, string>> = {
  '5': 'GetZnjlXqFxCsListByIdFv',
  '6': 'GetZnjlXqFxCzListByIdFv',
}

/** Flats for sale ("5") and for rent ("6") are told in another way than all other records. */
export const isFlat = (wzxqyxs = '') => wzxqyxs in operations

export function GetSharedRecord({
  strJlid,
  strBdid,
  strDbid,
  strBmbh,
  strYgbh,
  strXqmc,
  wzxqyxs = '',
}: Query) {
  const record = { strJlid, strBdid, strDbid, strBmbh, strYgbh }
  const operation = operations[wzxqyxs]
  return operation
    ? serviceCall<SharedRecord>(operation, { ...record, strXqmc })
    : serviceCall<SharedRecord>('GetZnjlXqFxListByIdFv_V1', record)
}

/** The pictures or videos of one theme; any refusal means that there are none. */
export async function GetZnjlTpSpByIdKhFv({ strDbid, strJlid, strBdid }: Query, strTpmc = '', strLx = '') {
  const fields = { strDbid, strJlid, strTpmc, strBdid, strLx }
  const reply = await serviceCall<SharedFile[]>('GetZnjlTpSpByIdKhFv', fields)
  return answered(reply, rowsIn(reply))
}

/** Under which title it is shared, its own heading, and its price with its unit, area and rooms. */
export function headOf({ znjlzdxx }: SharedRecord) {
  const parts = (znjlzdxx?.message ?? '').split('@@@@@')
  const [title = '', heading = '', price = '', unit = '', area = '', layout = ''] = parts.map(cleanText)
  return { title, heading, price: price.replace(unit, ''), unit, area: area.replace('㎡', ''), layout }
}

/** The pictures of a record, small and in full; those without a path are left out. */
export const picturesUnder = (base = '', rows: readonly SharedFile[]) =>
  rows.flatMap(({ tplj }) => (tplj ? [storedPicture(tplj, path => addressUnder(base, path))] : []))

/** The chat app shows a page in its timeline, where nothing on it can be used. */
export const isPreview = () => Number(globalData.appscene) === 1154

/** Something shared, to be loaded. `gone` says why it can't be seen any more. */
export function useShared<Value>(ask: () => Promise<Reply<Value>>) {
  const gone = ref('')
  const detail = useLoading(async () => {
    const reply = await ask()
    if (['0001', '1001'].includes(reply.code)) gone.value = reply.message || '信息不存在'
    return reply
  })
  return { gone, detail }
}

/** A record in a topic: its picture and caption. Rows that were chosen in the picker have `blz1` for a caption. */
export interface TopicRow {
  id?: string
  jlid?: string
  tp?: string
  tempbt?: string
  blz1?: string
}

/** The record that a topic begins with; none if it can't be shared. */
export async function GetZnjlZtfxByIdFv(strJlid: string, strDbid: string): Promise<Reply<TopicRow[]>> {
  const reply = await serviceCall<(TopicRow & { strTpurl?: string })[]>('GetZnjlZtfxByIdFv', {
    strJlid,
    strDbid,
  })
  if (!['1000', '0001'].includes(reply.code)) return reply
  const value = rowsOf(reply).map(({ strTpurl = '', tp, ...row }) => ({
    ...row,
    tp: storedPicture(tp, path => addressUnder(strTpurl, path)).small,
  }))
  return { ...reply, code: '1000', value }
}

interface NewTopic {
  /** Ids of its records. */
  strId: string
  strBt: string
  strBz: string
  /** Who shares it. */
  strBmbh: string
  strYgbh: string
  strDbid: string
}

/** Publishes a topic and answers its id. */
export const AddZtfxFv = (topic: NewTopic) =>
  serviceCall<string>('AddZtfxFv', { ...unaskedLogin(), ...topic })

interface StoredTopic {
  /** The records' ids, joined by ",", and their pictures and captions in the same order, joined by "&&". */
  dxid?: string
  tp?: string
  zdvalue?: string
  bt?: string
  bz?: string
}

const split = (list = '', by: string) => (list ? list.split(by) : [])

/** A topic as its visitors see it. */
export async function GetZnjlZtfxXqByIdFv({ strFxid, strDbid, strBdid }: Query) {
  const reply = await serviceCall<StoredTopic[]>('GetZnjlZtfxXqByIdFv', { strFxid, strDbid, strBdid })
  const [topic] = rowsOf(reply)
  if (!topic) return { ...reply, value: undefined }
  const pictures = split(topic.tp, '&&')
  const captions = split(topic.zdvalue, '&&')
  const records = split(topic.dxid, ',').map((id, place) => ({
    id,
    picture: pictures[place],
    caption: cleanText(captions[place]),
  }))
  return { ...reply, value: { title: cleanText(topic.bt), text: cleanText(topic.bz), records } }
}
