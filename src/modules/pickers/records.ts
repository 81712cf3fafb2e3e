import { reactive } from 'vue'
import type { Search } from '@/designs/filters'
import { useListPaging } from '@/designs/listPaging'
import { rowsOf, type Reply } from '@/service/call'
import { recordFilters, recordRow, searchSetting, type FormRecord } from './pickers'

interface RecordQuestion {
  /** Asks for one page of the records. */
  load(filters: typeof recordFilters, pageNo: number): Promise<Reply<FormRecord[]>>
  empty?: string | ((reply: Reply) => string)
}

/** A list of records with its search, for the pages that choose among them. */
export function useRecords({ load, empty }: RecordQuestion) {
  const filters = reactive({ ...recordFilters })
  const search = reactive<Search>({
    kinds: [],
    fields: { kind: 'strGjzlx', word: 'strGjz' },
    suffix: '信息',
  })
  const list = useListPaging({
    load: pageNo => load(filters, pageNo),
    prepareRow: recordRow,
    noRight: { text: '' },
    empty,
  })

  return {
    filters,
    search,
    list,
    /** What the form's records can be searched by. The first list doesn't wait for it. */
    async loadSearch(strBdid: string) {
      search.kinds = await settingsOf('GetZnjlSearchFv', strBdid)
      filters.strGjzlx = search.kinds[0]?.value ?? ''
    },
  }
}
export type Records = ReturnType<typeof useRecords>

export const settingsOf = async (...question: Parameters<typeof searchSetting>) =>
  rowsOf(await searchSetting(...question)).map(({ zdmc }) => ({ label: zdmc, value: zdmc }))
