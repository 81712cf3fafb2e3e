import { computed, reactive } from 'vue'
import type { OwnTab } from '@/designs/filters/filters'
import type { Column } from '@/designs/list/Columns.vue'
import { useOptionRows } from '@/designs/list/optionRows'
import { useRefreshOnReturn } from '@/designs/page/refreshOnReturn'
import { transformWGS84ToGCJ02 } from '@/designs/places/mapService'
import { usePage } from '@/framework/pages'
import { currentPosition } from '@/phone/location'
import { answered, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { cleanText } from '@/utils/util'

/** Which list is asked about: that of deals, or that of companies, which knows no areas within the districts. */
type Source = 'fjcj' | 'fjlbk'
type Mode = '附近' | '区域'
const modes: Mode[] = ['附近', '区域']

/** A distance from the phone. */
interface Radius {
  name: string
  value: string
  /** The one that counts until another is chosen. */
  checked?: boolean
}

/** A district or an area; how its name is spelled depends on the source. */
interface Region {
  ID?: string
  Mc?: string
  mc?: string
}

const everywhere: Region = { Mc: '全部' }

const GetFjcjCityListFv = () => serviceCall<string>('GetFjcjCityListFv', loginFields())

/** The radii, the districts of a city, or the areas of the district `strQx`, which is named by its id. */
const GetFjcjQxPqCityListFv = <Row>(strLx: Mode, strCity: string, strLy: Source, strQx = '') =>
  serviceCall<Row[]>('GetFjcjQxPqCityListFv', { ...loginFields(), strLx, strQx, strCity, strLy })

/** How long a list waits for the phone's position: some phones never tell it. */
const patience = 5000

/**
 * Where the phone is, as lists send it: empty until it says so. It is asked once. `reload` asks for the list anew if
 * the answer comes after the list, as when the user has taken time to permit it.
 */
export function usePosition(reload: () => void) {
  const sent = { strLatitude: '', strLongitude: '' }
  let late = false
  const found = currentPosition({ recent: true }).then(position => {
    if (typeof position === 'string') return
    const { latitude, longitude } = transformWGS84ToGCJ02(position)
    Object.assign(sent, { strLatitude: String(latitude), strLongitude: String(longitude) })
    if (late) reload()
  })
  const givenUp = new Promise<void>(resolve => setTimeout(resolve, patience)).then(() => {
    late = true
  })
  return { sent, ready: Promise.race([found, givenUp]) }
}

/**
 * What a list around the phone is asked for by: the city, and in it a radius, or a district and area. `reload` asks for
 * the list anew once the user has chosen another city, or the phone has found out late where it is.
 */
export function useNearby(strLy: Source, reload: () => void) {
  const page = usePage({ strSzcs: '上海' })
  const position = usePosition(reload)
  const hasAreas = strLy === 'fjcj'
  const radii = useOptionRows<Radius>(({ name }) => name)
  const districts = useOptionRows<Region>(({ Mc, mc }) => Mc ?? mc)
  const areas = useOptionRows<Region>(({ Mc }) => Mc)

  const chosen = reactive({ strJl: '', strQx: '', ...(hasAreas && { strPq: '' }) })
  /** What is marked in the panel. */
  const marked = reactive({ mode: '附近' as Mode, radius: '', district: '', area: '' })
  const tab = reactive<OwnTab>({
    panel: 'own',
    label: '位置',
    slot: 'position',
    filtering: () => !!(chosen.strJl || chosen.strQx),
  })

  const loadRegions = (into: typeof districts, strQx?: string) =>
    into.load(async () => {
      const reply = await GetFjcjQxPqCityListFv<Region>('区域', page.fields.strSzcs, strLy, strQx)
      return answered(reply, [everywhere, ...rowsOf(reply)])
    })

  function chooseRadius({ name, value }: Radius, named = true) {
    marked.radius = name
    if (named) tab.label = name === '全部' ? '附近' : name
    chosen.strJl = value
  }

  function chooseRegion(strQx = '', strPq = '') {
    chosen.strQx = strQx
    if (hasAreas) chosen.strPq = strPq
  }

  /** Asks for what the present mode offers in the present city. */
  async function loadOptions() {
    areas.clear()
    marked.area = ''
    if (marked.mode === '区域') return loadRegions(districts)
    const { label } = tab
    await radii.load(() => GetFjcjQxPqCityListFv('附近', page.fields.strSzcs, strLy))
    const usual = radii.rows.find(({ checked }) => checked)
    // The tab goes on naming a district that was chosen meanwhile.
    if (usual) chooseRadius(usual, tab.label === label)
  }

  const firstCity = GetFjcjCityListFv().then(({ value }) => cleanText(value) || page.fields.strSzcs)
  let cityChosen = false
  let options = firstCity.then(city => {
    if (cityChosen) return
    page.fields.strSzcs = city
    return loadOptions()
  })

  useRefreshOnReturn(() => {
    cityChosen = true
    // The former city's district finds nothing in this one.
    if (chosen.strQx && tab.label.startsWith(chosen.strQx)) tab.label = '位置'
    chooseRegion()
    marked.district = ''
    options = loadOptions()
    reload()
  })

  const column = (label: string, options: typeof radii | typeof districts, name: string): Column => ({
    label,
    options,
    names: options.names,
    chosen: options.names.indexOf(name),
  })

  return {
    tab,
    /** The city that the service names at first. */
    firstCity,
    get city() {
      return page.fields.strSzcs
    },

    /** The list waits for the position, the city and its usual radius. */
    async ready() {
      await position.ready
      await options
    },
    fields: () => ({ ...chosen, ...position.sent, strCity: page.fields.strSzcs }),

    columns: computed(() => [
      { label: '方式', names: modes, chosen: modes.indexOf(marked.mode) },
      ...(marked.mode === '附近'
        ? [column('距离', radii, marked.radius)]
        : [column('区县', districts, marked.district)]),
      ...(marked.mode === '区域' && hasAreas ? [column('片区', areas, marked.area)] : []),
    ]),

    /** A tap on a name of the columns. True when the list is to be asked for anew. */
    choose(at: number, place: number) {
      if (!at) {
        marked.mode = modes[place]!
        loadOptions()
        return false
      }
      if (marked.mode === '附近') {
        chooseRadius(radii.rows[place]!)
        return true
      }
      if (at === 1) {
        marked.district = districts.names[place]!
        marked.area = ''
        areas.clear()
        if (hasAreas && marked.district !== '全部') {
          loadRegions(areas, districts.rows[place]!.ID)
          return false
        }
      } else marked.area = areas.names[place]!

      const [district, area] = [marked.district, marked.area].map(name => (name === '全部' ? '' : name))
      chooseRegion(district, area)
      tab.label = [district, area].filter(Boolean).join() || '区域'
      return true
    },
  }
}
export type Nearby = ReturnType<typeof useNearby>
