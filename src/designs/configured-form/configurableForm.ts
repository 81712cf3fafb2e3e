import { reactive } from 'vue'
import { useLoading } from '@/designs/page/loading'
import { openPage, usePage } from '@/framework/pages'
import { globalData } from '@/globalData'
import { outcomeText, type Reply, rowsOf } from '@/service/call'
import { type FieldSettings, startForm, type StoredRecord } from './fieldSettings'
import { capacity, FieldValuePacking, walkFields, wholeBlock } from './FieldValuePacking'
import { type FormRow, rowArrays, type RowOpener } from './formRows'
import {
  controlOf,
  heldPlace,
  type InputKinds,
  inputKinds,
  linkedRecord,
  noPlaces,
  type Places,
  promptOf,
  shownPlace,
  within,
} from './inputKinds'
import { usePickerEvents } from './pickerEvents'

interface FormOptions {
  /** What the pickers call this form. */
  strYmlx: RowOpener
  /**
   * The operations that name the fields of the main and, where there is one, of the supplementary block. They may bring
   * what a record holds in them, see `value` of `FieldSettings`.
   */
  settings: readonly (() => Promise<Reply<FieldSettings[]>>)[]
  /** What the first may answer. "0001" and "0002": the company has set up no field. */
  settingsCodes?: readonly string[]
  /** Reads the record to be changed, the first of a list. A new record starts with the default values, if wanted. */
  stored?: () => Promise<Reply<StoredRecord[]>>
  defaults?: boolean
  /** The kinds that have an input of their own; fields of other kinds are typed. A reactive object may change them. */
  kinds?: InputKinds
  /** What an empty link to another record says. */
  linkPrompt?: (row: FormRow) => string
  /** Employees are chosen from one list ("2") or by department ("3"). */
  bmyglx?: '2' | '3'
  editable?: (row: FormRow) => boolean
  /**
   * Offers "查 重" beside a room's number: whatever else is at the same place. `strYmlx` is the search's name for this
   * form. It looks among the customers, which have no form id, unless another form is named.
   */
  duplicates?: { strYmlx: string; mkmc?: string; bdid?: string; strBdbh?: string }
  /** A field has a new value: one was chosen, or the field that it was typed into has been left. */
  entered?: (row: FormRow) => void

  /** Chunks of ten fields in a request; some requests have all fields of a block in one, too. */
  chunks: number
  whole?: boolean
  /** Required fields must be filled. */
  required?: boolean
  /** Fields that are only shown are neither tested nor sent. */
  sends?: (row: FormRow) => boolean
  /** Empty fields are sent too, as is needed to empty those of a record. */
  sendsEmpty?: (row: FormRow) => boolean
  /** How a chosen record is sent. */
  linkOf?: (row: FormRow) => string
}

const placeNames = Object.keys(noPlaces) as (keyof Places)[]

const notSetUp = ['1000', '0001', '0002']

/**
 * A form whose fields the company has set up. `ConfigurableForm` draws it; `KhAdd.vue` shows how a page uses it.
 * Pickers write into the form's own rows, since these are published whenever one opens.
 */
export function useConfigurableForm({
  strYmlx,
  settings,
  settingsCodes = notSetUp,
  stored,
  defaults = true,
  kinds = inputKinds,
  linkPrompt,
  bmyglx = '2',
  editable = () => true,
  duplicates,
  entered = () => {},
  chunks,
  whole = false,
  required = true,
  sends,
  sendsEmpty = () => !!stored,
  linkOf = row => `${row.khvalue}&${row.valuefloatint}`,
}: FormOptions) {
  const page = usePage({ ...noPlaces })
  const places = page.fields
  usePickerEvents()
  /** What the record held when it was read. */
  let storedValues: string[][] = []

  const fields = useLoading(async (): Promise<Reply<FormRow[][]>> => {
    const found = await stored?.()
    const record = rowsOf(found)[0]
    if (found && !record) return { ...found, value: undefined }

    const replies = await Promise.all(settings.map(ask => ask()))
    const failed = replies.find(({ code }, block) => !(block ? notSetUp : settingsCodes).includes(code))
    if (failed) return { code: failed.code, message: outcomeText(failed) }

    const start = startForm(replies.map(rowsOf), { record, kinds, defaults })
    Object.assign(places, start.places)
    const value = start.blocks.map(rows => reactive(rows))
    const isStored = record || value.flat().some(({ settings }) => settings.value !== undefined)
    storedValues = isStored ? value.map(rows => rows.map(({ khvalue }) => khvalue)) : []
    return { code: '1000', message: '', value }
  })

  const allRows = () => fields.value?.flat() ?? []
  const control = (row: FormRow) => controlOf(row, kinds)

  /** What an empty field says. */
  function prompt(row: FormRow) {
    const how = control(row)
    return how === linkedRecord && linkPrompt ? linkPrompt(row) : promptOf(row, how)
  }

  /** Fields of one place may differ in a record: a picker goes by those that stand nearest above its own. */
  function showPlacesAt(row: FormRow) {
    const rows = allRows()
    const above = rows.slice(0, rows.indexOf(row) + 1).reverse()
    for (const place of placeNames) {
      const shown = [...above, ...rows].find(other => heldPlace(control(other)) === place)
      if (shown) places[place] = shown.khvalue
    }
  }

  /** The field whose picker is open, what it showed, and the places that the picker was told. */
  let asked: { row: FormRow; before: string; told: Places } | undefined
  page.onShow(() => {
    if (!asked) return
    const { row, before, told } = asked
    asked = undefined
    // Another place was chosen: from now on it is the one of all its fields, as is what lies in it.
    const chosen = placeNames.filter(place => places[place] !== told[place])
    const changed = chosen.flatMap(place => [place, ...(within[place] ?? [])])
    for (const one of allRows()) {
      const place = shownPlace(control(one))
      if (place && changed.includes(place)) one.khvalue = places[place]
    }
    if (row.khvalue !== before) entered(row)
  })

  /** Takes what is being typed. */
  function type(row: FormRow, value: string) {
    row.khvalue = value
  }

  function store(row: FormRow, value: string) {
    row.khvalue = value
    entered(row)
  }

  /** Opens the picker page of a field. */
  function choose(row: FormRow) {
    const how = control(row)
    if (how.by !== 'picker') return
    showPlacesAt(row)
    asked = { row, before: row.khvalue, told: { ...places } }
    const blocks = fields.value ?? []
    rowArrays[strYmlx].forEach((name, block) => (globalData[name] = blocks[block] ?? []))
    const block = blocks.findIndex(rows => rows.includes(row))
    const DzIndex = (blocks[0] ?? []).map(({ zdmc }) => zdmc).lastIndexOf('地址')
    openPage(how.page, {
      strYmlx,
      preid: blocks[block]?.indexOf(row),
      ...(settings.length > 1 && { listlx: block + 1 }),
      ...how.query(row, { strYmlx, places, DzIndex: DzIndex < 0 ? 9999 : DzIndex, bmyglx }),
    })
  }

  /** Opens the list of records that have the estate, building, unit and room of this row; it only shows them. */
  function ChInfo(row: FormRow) {
    showPlacesAt(row)
    const filled = [
      ['小区名称', places.strXqmc],
      ['栋座', places.strDzmc],
      ['单元', places.strDymc],
      ['房号', places.strFh],
    ].filter(([, value]) => value)
    openPage('/pages/SelectList/ZnjlSelect/ZnjlSelect', {
      mkmc: '客户',
      bdid: '',
      ...duplicates,
      strSfcc: filled.length ? 1 : 0,
      strGjzlx: filled.map(([label]) => `${label},@,`).join(''),
      strGjz: filled.map(([, value]) => `${value},@,`).join(''),
    })
  }

  /** The fields for the request; nothing when one isn't right, which the user is then told. */
  async function requestFields() {
    const blocks = []
    for (const [block, rows] of (fields.value ?? []).entries()) {
      const filled = walkFields(rows, {
        stored: storedValues[block],
        required,
        sends,
        sendsEmpty,
        // Supplementary fields go by their name, and have no linked records.
        ...(block
          ? { nameOf: row => row.zdmc, linkOf: row => row.khvalue }
          : { nameOf: row => row.btxts, linkOf }),
      })
      if (typeof filled === 'string') return void page.say(filled)
      blocks.push(filled)
    }

    const fitting = whole ? Infinity : capacity(chunks)
    const lost = blocks.flatMap(fields => fields.slice(fitting).filter(({ changed }) => changed))
    const names = lost.map(({ label }) => label).join('、')
    if (lost.length && !(await page.ask(`内容太多，以下各项不会保存：${names}。是否继续提交?`))) return

    return Object.assign(
      {},
      ...blocks.map((fields, block) => ({
        ...(whole && wholeBlock(fields, block ? 'bc' : '')),
        ...FieldValuePacking(fields, chunks, block ? 'bc' : ''),
      })),
    ) as Record<string, string>
  }

  return {
    fields,
    required,
    control,
    prompt,
    editable,
    type,
    store,
    entered,
    choose,
    hasSearch: ({ txfs }: FormRow) => !!duplicates && txfs === '房号选择',
    ChInfo,
    requestFields,
  }
}

export type ConfigurableForm = ReturnType<typeof useConfigurableForm>
