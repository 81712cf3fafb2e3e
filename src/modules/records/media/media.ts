import { type Detail, useDetail } from '@/designs/page/detail'
import { useLoginGuard } from '@/designs/page/loginGuard'
import { usePage } from '@/framework/pages'
import { listOf, noReply, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { type Flag, isOn } from '@/utils/flag'

/** The pictures, floor plans or videos of an object, and what the user may do with them. */
export interface MediaList<Row> {
  rows: Row[]
  mayAdd: boolean
  mayDelete: boolean
}

/**
 * All of them, for the page that was opened for this object. The service names the user's rights whatever its code,
 * and an empty list may come without "1000".
 */
export function useMediaList<Stored, Row>(operation: string, prepareRow: (stored: Stored) => Row) {
  const { strBdlb, strBdbh, strBdid } = usePage().query
  const list: Detail<MediaList<Row>> = useDetail(async () => {
    const fields = { ...loginFields(), strBdbh, strBdlb, strBdid }
    const { code, message, value, xzqx, scqx } = await serviceCall<Stored[], { xzqx: Flag; scqx: Flag }>(
      operation,
      fields,
    )
    if (code === noReply) return { code, message }
    const found = code === '1000' || code === '0001'
    const rows = found ? listOf(value).map(prepareRow) : (list.value?.rows ?? [])
    return { code: '1000', message, value: { rows, mayAdd: isOn(xzqx), mayDelete: isOn(scqx) } }
  })
  if (useLoginGuard()) list.load()

  return Object.assign(list, {
    /** Shows a row as it has become, or no longer. */
    replace(row: Row, ...become: Row[]) {
      const rows = list.value!.rows.flatMap(other => (other === row ? become : other))
      list.value = { ...list.value!, rows }
    },
  })
}

/** Makes a picture the cover of its object ("1"), or ends that ("0"). */
export const SetTpfmFv = (strBdlb: string, strBdbh: string, strId: string, strSffm: '1' | '0') =>
  serviceCall('SetTpfmFv', { ...loginFields(), strId, strSffm, strBdlb, strBdbh })

/** Files a picture under another theme, or under none. */
export const UpdateTpxxFv = (strId: string, strTpmc: string) =>
  serviceCall('UpdateTpxxFv', { ...loginFields(), strId, strTpmc })
