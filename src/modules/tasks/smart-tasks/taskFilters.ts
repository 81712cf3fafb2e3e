import { reactive } from 'vue'
import { all, choices, offeredOptions, type Option } from '@/designs/company/valueLists'
import type { FilterTab, Search } from '@/designs/filters/filters'
import { openPage, usePage } from '@/framework/pages'
import { rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { today } from '@/utils/dates'

/** The filters of the list of all tasks as they stand when it opens; `own`: the user's own that are open today. */
const startingFilters = (own: boolean) => ({
  /** Searched field and keyword. */
  strGjzlx: 'rwmc',
  strGjz: '',
  /** Which of a task's people ("zx" executor, "cl" handler, "dp" commenter), their department and number. */
  strBmlx: own ? 'zx' : '',
  strBmbh: own ? session.dlbmbh : '',
  strYgbh: own ? session.dlygbh : '',
  /** Kind of date ("zxrq" first day, "zxqxrq" deadline, "wcsj" handling, "dpsj" comment) and range. */
  strRqlx: own ? 'zxrq' : '',
  strKssj: today(),
  strJssj: today(),
  /** State: "0" open, "1" done, "2" not done, "3" overdue. */
  strWczt: own ? '0' : '',
  /** Type of the link, which is no category; the linked record; template; order. */
  strBdlb: '',
  strBdbh: '',
  strRwmbi: '',
  Pxbh: '0',
})
export type TaskFilters = ReturnType<typeof startingFilters>

/** Choices that the service offers, and how its rows name them. */
const offered = (operation: string, label: string, id: string) =>
  offeredOptions(async () => {
    const rows = rowsOf(await serviceCall<Record<string, string>[]>(operation, loginFields()))
    return rows.map(row => ({ label: row[label] ?? '', value: row[id] ?? '' }))
  })

const orders = ['默认排序', '执行日期从低到高', '执行日期从高到低', '执行期限从低到高', '执行期限从高到低']

/** What stands over the list of all tasks. */
export function useTaskFilters(own: boolean) {
  const filters = reactive(startingFilters(own))
  const linked = useLinkedRecord()

  const search: Search = {
    kinds: [
      { label: '任务名称', value: 'rwmc' },
      { label: '任务说明', value: 'rwsm' },
      { label: '情况反馈', value: 'wcqkfk' },
    ],
    get suffix() {
      return filters.strGjzlx === 'rwmc' ? '' : '信息'
    },
  }

  const tabs: FilterTab[] = [
    {
      panel: 'staff',
      label: '员工',
      caption: own ? session.dlygxm : undefined,
      marksAll: own,
      kinds: choices({ 执行人: 'zx', 处理人: 'cl', 点评人: 'dp' }),
    },
    {
      panel: 'date',
      label: '日期',
      // The panel offers the days of this month, and not the one that the list opens with.
      marksAll: own,
      kinds: choices({ 执行日期: 'zxrq', 执行期限: 'zxqxrq', 处理时间: 'wcsj', 点评时间: 'dpsj' }),
    },
    {
      panel: 'choice',
      label: '完成状态',
      field: 'strWczt',
      options: choices({ 未处理: '0', 已完成: '1', 未完成: '2', 已过期: '3' }),
      namesChoice: true,
    },
    {
      panel: 'more',
      label: '更多',
      groups: [
        {
          title: '排序',
          field: 'Pxbh',
          start: '0',
          options: orders.map((label, place) => ({ label, value: String(place) })),
        },
        { title: '关联类型', field: 'strBdlb', options: offered('GetZnrwGllxFv', 'Name', 'Id') },
        { title: '任务模板', field: 'strRwmbi', options: offered('GetZnrwRwmbFv', 'mbmc', 'id') },
        'record',
      ],
      filtering: () => !!linked.record.strBdbhs,
      reset: () => linked.chooseForm(all),
    },
  ]

  return { filters, search, tabs, linked }
}

const noRecord = { strBdbhs: '', strBdmcs: '' }

/** The record that the list is narrowed to, and the form that it is chosen from. */
function useLinkedRecord() {
  /** As the picker writes it. */
  const { fields } = usePage(noRecord)
  // A page that loads anew has still got them, unlike its other filters.
  Object.assign(fields, noRecord)
  const linked = reactive({
    record: fields,
    forms: offered('GetZnrwGldxFv', 'bdmc', 'id'),
    form: all,

    /** A record of another form filters on until the next one is chosen. */
    chooseForm(form: Option) {
      linked.form = form
      if (form.value) linked.chooseRecord()
      else Object.assign(fields, noRecord)
    },

    chooseRecord() {
      const { label: mkmc, value: bdid } = linked.form
      openPage('/pages/SelectList/ZnjlSelect/ZnjlSelect', { strYmlx: 'znjlmenu', mkmc, bdid })
    },
  })
  return linked
}
