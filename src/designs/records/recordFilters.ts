import { all, choices, namedOptions, offeredOptions } from '@/designs/company/valueLists'
import type { ChoiceTab, DateTab, FilterTab, StaffTab } from '@/designs/filters/filters'
import { rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** What every list of records can be filtered by, named as the requests name it. */
export const recordFilters = {
  /** Keyword and the field that it is looked for in. */
  strGjz: '',
  strGjzlx: '',
  /** Which of a record's people, their department and number. */
  strBmlx: '',
  strBmbh: '',
  strYgbh: '',
  /** Review state: 0 under review, 1 reviewed, 2 refused. */
  strShzt: '',
  /** Kind of date and its range. */
  strRqlx: '',
  strKssj: '',
  strJssj: '',
}

/** The fields of a form's records that a keyword is looked for in, its date fields, and its fields for employees. */
type SearchSetting = 'GetZnjlSearchFv' | 'GetZnjlSearchRqFv' | 'GetZnjlSearchYhFv'

export async function searchSetting(operation: SearchSetting, strBdid: string) {
  const fields = await serviceCall<{ zdmc: string }[]>(operation, { ...loginFields(), strBdid })
  return namedOptions(rowsOf(fields).map(({ zdmc }) => zdmc))
}

const roles = {
  归属人: 'djrbh',
  创建人: 'cjrbh',
  修改人: 'xgrbh',
  审核人: 'shrbh',
  上架人: 'sjrbh',
}

/**
 * The tabs of such a list. Its people and dates are followed by those that the form has fields for. `more` is what a list
 * wants of each tab beside that.
 */
export function recordTabs(
  strBdid: string,
  people: (keyof typeof roles)[],
  more: { staff?: Partial<StaffTab>; state?: Partial<ChoiceTab>; date?: Partial<DateTab> } = {},
): FilterTab[] {
  return [
    {
      panel: 'staff',
      label: '员工',
      kinds: offeredOptions(
        () => searchSetting('GetZnjlSearchYhFv', strBdid),
        [all, ...people.map(label => ({ label, value: roles[label] }))],
      ),
      ...more.staff,
    },
    {
      panel: 'choice',
      label: '审核状态',
      namesChoice: true,
      field: 'strShzt',
      options: choices({ 审核中: '0', 已审核: '1', 驳回: '2' }),
      ...more.state,
    },
    {
      panel: 'date',
      label: '日期',
      kinds: offeredOptions(
        () => searchSetting('GetZnjlSearchRqFv', strBdid),
        choices({ 创建时间: 'djsj', 修改时间: 'xgsj', 审核时间: 'shsj', 微站上架时间: 'sjsj' }),
      ),
      keepsRange: true,
      ...more.date,
    },
  ]
}
