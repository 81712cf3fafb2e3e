import { type BusEvents, useBusEvent } from '@/designs/company/EventBus'
import { usePage } from '@/framework/pages'
import { publishedRow } from './formRows'

/** Provinces, cities, districts and areas, as a form's page keeps them. */
const levels = ['strSf', 'strCs', 'strQx', 'strPq']

/** Forms whose rows keep a customer's id only in `valuefloatint`. */
const withOneId = ['znjladd', 'znjlgjadd']

/**
 * For pages that open pickers: takes the answers of those that speak up themselves (one option, one region, one
 * customer); the others write into rows and fields without the page's help. `useConfigurableForm` does this for its
 * forms, a page without one calls it itself:
 *
 *   const { fields } = usePage({ strKhid: '', strKhbh: '', strKhmc: '' })
 *   usePickerEvents()
 *   const choose = () => openPage('/pages/SelectList/KhxxSelect/KhxxSelect', { strYmlx: 'wcgl' })
 *
 * Options go into the rows that the form has published, regions and customers that belong to no row into the page's
 * fields. Only the page that opened a picker takes its answer.
 */
export function usePickerEvents() {
  const page = usePage<Record<string, unknown>>()

  const take = <Name extends keyof BusEvents>(name: Name, handle: (answer: BusEvents[Name]) => void) =>
    useBusEvent(name, answer => page.isOpener && handle(answer))

  take('optionSelected', answer => {
    const row = publishedRow(answer)
    if (row) row.khvalue = answer.strName
  })

  take('areaSelected', ({ strLx, strName, strSfY, strCsY, strQxY }) => {
    const level = Number(strLx) - 1
    if (!levels[level]) return
    page.fields[levels[level]] = strName
    // What lay in the former region goes with it.
    if (level < 3 && strName !== [strSfY, strCsY, strQxY][level])
      for (const below of levels.slice(level + 1)) page.fields[below] = ''
  })

  take('customerSelected', answer => {
    const { strYmlx, khbh, strKhid, khmc } = answer
    if (strYmlx === 'khxxadd') Object.assign(page.fields, { strsjkhbh: khbh, strsjkhid: strKhid })
    else if (strYmlx === 'wcgl') Object.assign(page.fields, { strKhid, strKhbh: khbh, strKhmc: khmc })
    else {
      const row = publishedRow(answer)
      if (!row) return
      Object.assign(row, { khvalue: khmc, valuefloatint: strKhid })
      if (!withOneId.includes(strYmlx)) row.gldxid = strKhid
    }
  })
}
