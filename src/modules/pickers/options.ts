import type { Department } from '@/designs/company/departments'
import { listOf } from '@/service/call'
import { cleanText } from '@/utils/util'

/**
 * The places of the names that a field's value holds. Unless it is a name itself, names stand between ";"; only for a
 * part that is none "," and blanks count as separators too, as older values have them.
 */
export function placesOf(value: string, names: readonly string[]) {
  const wanted = new Set<string>()
  const known = new Set(names)
  for (const part of known.has(value) ? [value] : value.split(';'))
    for (const name of known.has(part) ? [part] : part.replace(/\s/g, '').split(',')) wanted.add(name)
  return new Set(names.flatMap((name, place) => (name && wanted.has(name) ? place : [])))
}

/**
 * Which levels must be chosen before a lower one can be offered, as a request to the user; empty when nothing is
 * missing. A chosen level stands for those above it.
 */
export function missingLevels(above: readonly (readonly [name: string, chosen: string])[]) {
  const lowestChosen = above.map(([, chosen]) => !!chosen).lastIndexOf(true)
  const missing = above.slice(lowestChosen + 1).map(([name]) => name)
  return missing.length ? `请先选择${missing.join('、')}!` : ''
}

/** Forms that keep an estate with its building, unit and room. */
export const hasPlaces = (strYmlx: string) => ['khxxadd', 'lxradd', 'znjladd', 'wdsqadd'].includes(strYmlx)

/**
 * The values that a range can begin and end with. `definition`: "0~100~10" counts from 0 to 100 in steps of 10;
 * several such items are joined by ",". A step that leads nowhere leaves the first value alone.
 */
export function rangeValues(definition: string) {
  const values = new Set<number>()
  for (const item of definition.split(',')) {
    const [min = NaN, max = NaN, step = NaN] = item.split('~').map(part => parseInt(part))
    for (let value = min; value <= max; value = step > 0 ? value + step : Infinity) values.add(value)
  }
  return [...values].map(String)
}

/** The employees whose names have a text in them, else all. Who works in two departments comes with each of them. */
export const getdepartlist = (departments: readonly Department[], text = '') =>
  departments.flatMap(({ id: bmbh, bmmc, ygxx }) =>
    listOf(ygxx)
      .filter(({ ygxm }) => ygxm?.includes(text))
      .map(({ id: ygid, ygxm, ygdh }) => ({ ygid, ygxm, ygdh, bmbh, bmmc })),
  )

/**
 * A value of a chosen record as a form takes it over: of a number, which comes with its unit and maybe with thousands
 * separators, the bare number; of a linked value the part before its mark.
 */
export function copiedText(value: unknown) {
  const text = String(value ?? '')
  const number = /数字数字|小数小数/.test(text)
    ? (/-?\d[\d,]*(\.\d+)?/.exec(text)?.[0] ?? '').replaceAll(',', '')
    : text
  return cleanText(number.split('@@&&@@')[0])
}
