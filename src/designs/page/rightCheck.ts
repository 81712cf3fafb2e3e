import { usePage } from '@/framework/pages'
import {
  type Allowed,
  CheckMkczqxFv,
  GetKyOpCanDoFv,
  GetPopedomSubMkqxFv,
  type Owner,
} from '@/service/rights'

/** What the service is asked before an action, and what the user reads when it says no. */
export type RightQuestion = [question: Promise<Allowed>, refusal: string]

/**
 * Before an action the service is asked whether the user may do it:
 *
 *   const may = useRightCheck()
 *   if (await may(moduleRight('客户管理', '新增'))) openPage('/pages/Khxx/KhAdd/KhAdd')
 *
 * A refusal is shown, and so is that no answer came. After the user has left the page it is a silent no.
 */
export function useRightCheck() {
  const page = usePage()
  return async ([question, refusal]: RightQuestion) => {
    const allowed = await page.during('加载中...', question)
    if (!allowed) page.say(allowed === false ? refusal : '网络请求失败，请重试')
    return !!allowed && page.onTop
  }
}

const refusalOf = (action: string) => `该用户没有${action}权限`

/** May the user do this in a module at all? */
export const moduleRight = (module: string, right: string, refusal = refusalOf(right)): RightQuestion => [
  GetPopedomSubMkqxFv(module, right),
  refusal,
]

/** May the user do this with a record of this owner? */
export const recordRight = (
  module: string,
  right: string,
  owner: Owner,
  refusal = refusalOf(right),
): RightQuestion => [CheckMkczqxFv(module, right, owner), refusal]

/** May the user do this ("新增跟进", "删除提醒"…) for a customer? */
export const customerRight = (
  action: string,
  strKyid: string,
  refusal = refusalOf(action),
): RightQuestion => [GetKyOpCanDoFv(action, strKyid), refusal]
