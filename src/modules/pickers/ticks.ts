import { reactive, shallowRef } from 'vue'
import { usePage } from '@/framework/pages'
import { storage } from '@/phone/storage'

interface Identified {
  id?: string
  jlid?: string
}

/** Records are known by their `jlid`, also where rows carry an `id` beside it; customers have only the latter. */
const idOf = ({ id, jlid }: Identified) => String(jlid || id || '')

/**
 * Rows chosen across searches and pages. They begin with those that the opener holds: it has stored the rows under
 * `xzmsglist` and opened the page with their ids.
 */
export function useTicks<Row extends Identified>() {
  const { selectstrid = '' } = usePage().query
  const ids = reactive(new Set(selectstrid.replace(/\s/g, '').split(',').filter(Boolean)))
  const rows = shallowRef(storage.get<Row[]>('xzmsglist') || [])

  return {
    has: (row: Row) => ids.has(idOf(row)),
    get any() {
      return ids.size > 0
    },
    toggle(row: Row) {
      const id = idOf(row)
      rows.value = rows.value.filter(other => idOf(other) !== id)
      if (ids.delete(id)) return
      ids.add(id)
      rows.value.push(row)
    },
    /** The chosen rows, and their ids as openers send them. */
    chosen: () => ({ rows: rows.value, selectstrid: [...ids].join(',') }),
  }
}
