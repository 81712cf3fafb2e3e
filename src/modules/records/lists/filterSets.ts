import { namedOptions, type Option } from '@/designs/company/valueLists'
import { listOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { cleanText, GetStrDataZH, given } from '@/utils/util'

/** What the records of a form can be filtered by, as the company has set it up: sets that each have a form of their own. */
interface FilterSets {
  /** Fields for a keyword, each with its default value, and the condition that the list itself begins with. */
  count1: string
  value1: (ShownCondition & { zdmc: string; mrz?: string })[] | string
  /** Fields with numbers. */
  count2: string
  value2: { zdmc: string }[] | string
  /** Further conditions: `strLx` "1" with the values of the list that names them, "2" with the options `xzcs`. */
  count3: string
  value3: { zdmc: string; csxzmc?: string; strLx?: string; xzcs?: string; mrz?: string }[] | string
  /** Kinds of information that a record has or lacks. */
  value4: string
  /** "true": records can stand on the company's site; they can be linked to others. */
  value5: string
  value7: string
  /** With `count6` 1 the levels of region, the province and the city to begin with, between "&&&&". */
  count6: string
  value6: string
}

/** The condition that holds until the user looks for other records: field, relation and values. */
interface ShownCondition {
  lbmrxstjzd?: string
  lbmrxstjzdgx?: string
  lbmrxstjzdzjh?: string
}

export const GetZnjlSearchFv_V2 = (strBdid: string) =>
  serviceCall<never, FilterSets>('GetZnjlSearchFv_V2', { ...loginFields(), strBdid })

const names = (list?: string) => GetStrDataZH(list).split(',').filter(Boolean)
const optionsOf = (list?: string) => namedOptions(names(list))

/** The form's tags. */
export async function GetZnjlBqSsXxIdFv(strBdid: string) {
  const { code, value } = await serviceCall<string>('GetZnjlBqSsXxIdFv', { ...loginFields(), strBdid })
  return code === '1000' ? optionsOf(cleanText(value)) : []
}

/** With the fields it comes in the last of them, without any as one text. */
function shownCondition(sent: ShownCondition | unknown[] | string = '') {
  if (typeof sent === 'string') return sent.split('@@@')
  if (Array.isArray(sent)) return []
  return [sent.lbmrxstjzd, sent.lbmrxstjzdgx, GetStrDataZH(sent.lbmrxstjzdzjh)]
}

/** The sets as the list's filters use them. */
export function filtersOf(sent: Partial<FilterSets>) {
  const sets = given(sent)
  const rows = <Row extends object>(count: string | undefined, list: Row[] | string | undefined) =>
    Number(count) > 0 && typeof list !== 'string' ? listOf(list).map(given) : []
  const fields = rows(sets.count1, sets.value1)
  const [field = '', relation = '', values = ''] = shownCondition(fields.at(-1) ?? sets.value1)
  const [levels = '', province = '', city = ''] =
    Number(sets.count6) === 1 ? (sets.value6 ?? '').split('&&&&') : []

  return {
    /** What a keyword is looked for in, with the value to begin with. Records can also be found by their id. */
    searched: fields.length
      ? [
          ...fields.map(({ zdmc, mrz }) => ({ name: zdmc, value: GetStrDataZH(mrz) })),
          { name: 'ID', value: '' },
        ]
      : [],
    shown: { strLbmrxstjzd: field, strLbmrxstjzdgx: relation, strLbmrxstjzdzjh: values },
    ranges: rows(sets.count2, sets.value2).map(({ zdmc }) => zdmc),
    conditions: rows(sets.count3, sets.value3).map(({ zdmc, csxzmc = '', strLx, xzcs, mrz = '' }): Option => {
      if (strLx === '1') return { label: csxzmc, value: csxzmc, list: csxzmc }
      const list = optionsOf(xzcs)
      const isOffered = list.some(({ value }) => value === mrz)
      return { label: zdmc, value: zdmc, list, taken: isOffered ? `${mrz};` : '' }
    }),
    information: names(sets.value4),
    onSite: sets.value5 === 'true',
    linked: sets.value7 === 'true',
    levels: (['省份', '城市', '区县', '片区'] as const).filter(
      level => levels.includes(`;${level};`) || levels.includes(`;${level}多选;`),
    ),
    region: { strSf: province, strCs: city },
  }
}

export type FormFilters = ReturnType<typeof filtersOf>
