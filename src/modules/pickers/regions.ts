/*
 * Reads the region levels from the page's query and, once the login guard lets it, either loads
 * the names through `ask` or shows which upper levels are missing.
 */
import { useOptionRows } from '@/designs/list/optionRows'
import { useLoginGuard } from '@/designs/page/loginGuard'
import { usePage } from '@/framework/pages'
import type { Reply } from '@/service/call'
import { missingLevels } from './options'
import type { Named, RegionQuestion } from './pickers'

/** The names of the region level that a picker was opened for, within the levels chosen above it. */
export function useRegions(ask: (question: RegionQuestion) => Promise<Reply<Named[]>>) {
  const { strLx = '', strSf = '', strCs = '', strQx = '', strPq = '' } = usePage().query
  const query = { strLx, strSf, strCs, strQx, strPq }
  const options = useOptionRows<Named>(({ mc }) => mc)

  if (useLoginGuard()) {
    const levels = [
      ['省份', strSf],
      ['城市', strCs],
      ['区县', strQx],
    ] as const
    // Level 3 checks the first two entries. Without `strLx` the end would be -1, which `slice`
    // counts from the back, hence the 0.
    const missing = missingLevels(levels.slice(0, Math.max(0, Number(strLx) - 1)))
    missing ? options.clear(missing) : options.load(() => ask(query))
  }
  return { query, options }
}
