import { reactive } from 'vue'
import { useDetail } from '@/designs/page/detail'
import { openPage, usePage } from '@/framework/pages'
import { globalData } from '@/globalData'
import { outcomeText, type Reply, rowsOf } from '@/service/call'
import { type FieldSettings, startForm, type StoredRecord } from './fieldSettings'
import { capacity, FieldValuePacking, walkFields, wholeBlock } from './FieldValuePacking'
import { type FormRow, rowArrays, type RowOpener } from './formRows'
import { controlOf, type InputKinds, inputKinds, noPlaces, type Places } from './inputKinds'
import { usePickerEvents } from './pickerEvents'

interface FormOptions {
  /** What the pickers call this form. */
  strYmlx: RowOpener
  /** The operations that name the fields of the main and, where there is one, of the supplementary block. */
  settings: readonly (() => Promise<Reply<FieldSettings[]>>)[]
  /** What they may answer; "0001": nothing found, the company has set up no field. */
  settingsCodes?: readonly string[]
  /** Reads the record to be changed, the first of a list. A new record starts with the default values, if wanted. */
  stored?: () => Promise<Reply<StoredRecord[]>>
  defaults?: boolean
  /** The kinds that have an input of their own; fields of other kinds are typed. */
  kinds?: InputKinds
  /** Employees are chosen from one list ("2") or by department ("3"). */
  bmyglx?: '2' | '3'
  editable?: (row: FormRow) => boolean

  /** Chunks of ten fields in a request; some requests have all fields of a block in one, too. */
  chunks: number
  whole?: boolean
  /** Required fields must be filled. */
  required?: boolean
  /** Empty fields are sent too, as is needed to empty those of a record. */
  sendsEmpty?: boolean
  /** How a chosen record is sent. */
  linkOf?: (row: FormRow) => string
}

/**
 * A form whose fields the company has set up. `ConfigurableForm` draws it; `KhAdd.vue` shows how a page uses it.
 * Pickers write into the form's own rows, since these are published whenever one opens.
 */
export function useConfigurableForm({
  strYmlx,
  settings,
  settingsCodes = ['1000', '0001'],
  stored,
  defaults = true,
  kinds = inputKinds,
  bmyglx = '2',
  editable = () => true,
  chunks,
  whole = false,
  required = true,
  sendsEmpty = !!stored,
  linkOf = row => `${row.khvalue}&${row.valuefloatint}`,
}: FormOptions) {
  const page = usePage({ ...noPlaces })
  const places = page.fields
  usePickerEvents()
  /** What the record held when it was read. */
  let storedValues: string[][] = []
  let storedPlaces: Partial<Places> = {}

  const detail = useDetail(async (): Promise<Reply<FormRow[][]>> => {
    const found = await stored?.()
    const record = rowsOf(found)[0]
    if (found && !record) return { ...found, value: undefined }

    const replies = await Promise.all(settings.map(ask => ask()))
    const failed = replies.find(({ code }) => !settingsCodes.includes(code))
    if (failed) return { code: failed.code, message: outcomeText(failed) }

    const start = startForm(replies.map(rowsOf), { record, kinds, defaults })
    Object.assign(places, start.places)
    storedPlaces = record ? start.places : {}
    const value = start.blocks.map(rows => reactive(rows))
    storedValues = record ? value.map(rows => rows.map(valueIn)) : []
    return { code: '1000', message: '', value }
  })

  const control = (row: FormRow) => controlOf(row, kinds)

  /** What a field shows, and what is sent. Fields of one place may differ in a record, until another one is chosen. */
  function valueIn(row: FormRow) {
    const how = control(row)
    if (how.by !== 'picker' || !how.place) return row.khvalue
    return places[how.place] === storedPlaces[how.place] ? row.khvalue : places[how.place]
  }

  /** What stood in the place whose picker is open. */
  let asked: Partial<Places> = {}
  page.onShow(() => {
    for (const place of Object.keys(noPlaces) as (keyof Places)[]) {
      // Another place was chosen: from now on it is the one of all its fields.
      if (places[place] !== storedPlaces[place]) delete storedPlaces[place]
      else places[place] = storedPlaces[place] = asked[place] ?? places[place]
    }
    asked = {}
  })

  function store(row: FormRow, value: string) {
    row.khvalue = value
  }

  /** Opens the picker page of a field. */
  function choose(row: FormRow) {
    const how = control(row)
    if (how.by !== 'picker') return
    // The picker starts from what the field shows.
    if (how.place && places[how.place] === storedPlaces[how.place]) {
      asked = { [how.place]: places[how.place] }
      places[how.place] = storedPlaces[how.place] = valueIn(row)
    }
    const blocks = detail.value ?? []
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

  /** Opens the list of records that have the estate, building, unit or room of this form; it only shows them. */
  function ChInfo(form: { strYmlx: string; mkmc: string; bdid: string }) {
    const filled = [
      ['小区名称', places.strXqmc],
      ['栋座', places.strDzmc],
      ['单元', places.strDymc],
      ['房号', places.strFh],
    ].filter(([, value]) => value)
    openPage('/pages/SelectList/ZnjlSelect/ZnjlSelect', {
      ...form,
      strSfcc: filled.length ? 1 : 0,
      strGjzlx: filled.map(([label]) => `${label},@,`).join(''),
      strGjz: filled.map(([, value]) => `${value},@,`).join(''),
    })
  }

  /** The fields for the request; nothing when one isn't right, which the user is then told. */
  async function requestFields() {
    const blocks = []
    for (const [block, rows] of (detail.value ?? []).entries()) {
      const fields = walkFields(rows, {
        valueIn,
        stored: storedValues[block],
        required,
        sendsEmpty,
        // Supplementary fields go by their name, and have no linked records.
        ...(block ? { nameOf: row => row.zdmc, linkOf: valueIn } : { nameOf: row => row.btxts, linkOf }),
      })
      if (typeof fields === 'string') return void page.say(fields)
      blocks.push(fields)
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

  return { detail, required, control, editable, valueIn, store, choose, ChInfo, requestFields }
}

export type ConfigurableForm = ReturnType<typeof useConfigurableForm>
