import { usePage } from '@/framework/pages'
import type { Allowed } from '@/service/rights'

/**
 * Before an action the service is asked whether the user may do it:
 *
 *   const may = useRightCheck()
 *   if (await may(GetPopedomSubMkqxFv('客户管理', '新增'), '该用户没有新增权限')) openPage('/pages/Khxx/KhAdd/KhAdd')
 *
 * A refusal is shown. Without an answer, after the user has left the page, and for a second tap while the first
 * question is still out, it is a silent no.
 */
export function useRightCheck() {
  const page = usePage()
  let asking = false
  return async (question: Promise<Allowed>, refusal: string) => {
    if (asking) return false
    asking = true
    const allowed = await question
    asking = false
    if (allowed === false) page.say(refusal)
    return !!allowed && page.onTop
  }
}
