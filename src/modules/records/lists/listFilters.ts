import { computed, reactive, shallowRef } from 'vue'
import { all, choices, namedOptions, offeredOptions } from '@/designs/company/valueLists'
import { FieldValuePacking, isWhole } from '@/designs/configured-form/FieldValuePacking'
import type { FilterGroup, FilterTab, MoreTab, Search } from '@/designs/filters/filters'
import { recordTabs } from '@/designs/records/recordFilters'
import { openPage, usePage } from '@/framework/pages'
import { noReply, outcomeText, type Reply } from '@/service/call'
import { filtersOf, type FormFilters, GetZnjlBqSsXxIdFv, GetZnjlSearchFv_V2 } from './filterSets'
import { listFilters, moreFilters } from './lists'

/** How many keywords of "更多" fit into a request: chunks, and keywords in each. */
const [chunks, chunkSize] = [4, 5]

const noCondition = { strLbmrxstjzd: '', strLbmrxstjzdgx: '', strLbmrxstjzdzjh: '' }

/** The regions by level, and where the request names them. */
const regionFields = { 省份: 'strSf', 城市: 'strCs', 区县: 'strQx', 片区: 'strPq' } as const
type Level = keyof typeof regionFields

/**
 * What the main list of a form can be filtered by; `ListFilters` draws it. The company sets most of it up for each form,
 * so nothing can be listed before `ready`. Pickers write into the page's fields, so these are the filters.
 */
export function useListFilters() {
  const page = usePage<ReturnType<typeof listFilters> & { gldxnr: string }>()
  const { mkmc = '', bdid = '' } = page.query
  // A page that starts anew begins without what was chosen before.
  const filters = Object.assign(page.fields, listFilters(), { gldxnr: '' })

  const sets = shallowRef<FormFilters>()
  /** What "更多" returns to. */
  let start: Partial<typeof filters> = {}
  /** What is typed there counts from "确定" on. */
  const words = reactive<{ name: string; value: string }[]>([])
  const ranges = reactive<{ name: string; least: string | number; most: string | number }[]>([])
  const tags = offeredOptions(() => GetZnjlBqSsXxIdFv(bdid), [])

  function fill({ searched, ranges: names }: FormFilters) {
    words.splice(0, words.length, ...searched.slice(1).map(word => ({ ...word })))
    ranges.splice(0, ranges.length, ...names.map(name => ({ name, least: '', most: '' })))
  }

  let asked: Promise<Reply | void> | undefined
  async function load(): Promise<Reply | void> {
    const reply = await GetZnjlSearchFv_V2(bdid)
    if (reply.code !== '1000') {
      asked = undefined
      return { code: noReply, message: outcomeText(reply) }
    }
    const found = filtersOf(reply)
    start = { ...moreFilters, gldxnr: '', ...found.shown, ...found.region }
    Object.assign(filters, start, { strGjzlx: found.searched[0]?.name ?? '' })
    fill(found)
    sets.value = found
  }

  const groups = computed(() => {
    const { searched, onSite, information, linked, ranges, conditions, levels } = sets.value!
    const shown: [unknown, FilterGroup | string][] = [
      [searched.length, 'words'],
      [
        onSite,
        {
          title: '微站上架',
          field: 'strSfsj',
          options: choices({ 未上架: '0', 已上架: '1' }),
        },
      ],
      [tags.length, { title: '标签信息', field: 'strBq', options: tags, several: true, endsBare: true }],
      [information.length, 'information'],
      [linked, 'linked'],
      [ranges.length, 'ranges'],
      [
        conditions.length,
        {
          title: '其他条件',
          hint: '(提示：直接点击选择查询条件)',
          field: 'strQttj',
          options: [all, ...conditions],
          values: {
            field: 'strQttjvalue',
            hint: '(提示：直接点击选择上述条件下的信息,可多选)',
            none: '(请选择其他条件信息)',
          },
        },
      ],
      [levels.length, 'regions'],
    ]
    return shown.filter(([isShown]) => isShown).map(([, group]) => group)
  })

  const more: MoreTab = {
    panel: 'more',
    label: '更多',
    get groups() {
      return groups.value
    },
    confirm() {
      const filled = words.filter(({ value }) => value)
      const broken = filled.find(({ value }) => !isWhole(value))
      if (broken) return refuse(`${broken.name}不能包含“,@,”`)

      const { shown } = sets.value!
      const isShown = ({ name, value }: (typeof words)[0]) =>
        name === shown.strLbmrxstjzd && value === shown.strLbmrxstjzdzjh
      const sent = filled.filter(word => !isShown(word))
      const lost = sent.slice(chunks * chunkSize).map(({ name }) => name)
      if (lost.length) return refuse(`关键字太多，请先清空${lost.length}项，如：${lost[0]}`)

      const limited = ranges.filter(({ least, most }) => `${least}${most}`)
      const joined = (texts: unknown[]) => texts.join(';')
      // Whoever has emptied or changed the field of the list's own condition wants other records, too.
      const own = words.some(isShown) ? shown : noCondition
      Object.assign(filters, own, FieldValuePacking(sent, chunks, '', chunkSize), {
        strSzss: joined(limited.map(({ name }) => name)),
        strMinsz: joined(limited.map(({ least }) => least)),
        strMaxsz: joined(limited.map(({ most }) => most)),
      })
    },
    reset() {
      fill(sets.value!)
      Object.assign(filters, start)
    },
    filtering: () => Object.entries(start).some(([name, value]) => filters[name as 'strSf'] !== value),
  }

  function refuse(reason: string) {
    page.say(reason)
    return false
  }

  /** Opens the regions of a level, once those that they lie in are known. */
  function chooseRegion(level: Level) {
    const { levels } = sets.value!
    const { strSf, strCs, strQx, strPq } = filters
    const missing = (above: Level) => levels.includes(above) && !filters[regionFields[above]] && above
    const first =
      (level === '片区' && !strQx && '区县') ||
      (['区县', '片区'].includes(level) && (missing('城市') || missing('省份'))) ||
      (level === '城市' && !strSf && '省份')
    if (first) return page.say(`请先选择${first}信息!`)
    const strLx = Object.keys(regionFields).indexOf(level) + 1
    openPage('/pages/SelectList/SfcsqxpqDList/SfcsqxpqDList', { strLx, strSf, strCs, strQx, strPq })
  }

  const chooseLinked = () =>
    openPage('/pages/SelectList/ZnjlGlSelect/ZnjlGlSelect', { strYmlx: 'znjlmenu', mkmc, glbdid: bdid })

  const common = recordTabs(bdid, ['归属人', '创建人', '修改人', '审核人', '上架人'], {
    staff: { departmentApplies: true },
    date: { atOnce: true },
  })

  return {
    filters,
    sets,
    words,
    ranges,
    regionFields,
    chooseRegion,
    chooseLinked,
    /** The object to link to is asked for in "更多", but is no reason to show it. */
    tabs: computed((): FilterTab[] =>
      groups.value.some(group => group !== 'linked') ? [...common, more] : common,
    ),
    search: computed((): Search => ({
      kinds: namedOptions(sets.value!.searched.map(({ name }) => name)),
      suffix: '信息',
    })),
    /** Asks for what the company has set up, once. */
    ready: () => (asked ??= load()),
  }
}

export type UsedFilters = ReturnType<typeof useListFilters>
