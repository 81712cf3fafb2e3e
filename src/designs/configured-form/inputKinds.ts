import type { FormRow } from './formRows'

/** Values that belong to the whole form: every field of that kind shows them, and the pickers write them. */
export const noPlaces = {
  strSf: '',
  strCs: '',
  strQx: '',
  strPq: '',
  strXqmc: '',
  strDzmc: '',
  strDymc: '',
  strFh: '',
  /** The districts and areas that fields with several of them hold. */
  strQxDouble: '',
  strPqDouble: '',
}
export type Places = typeof noPlaces

/** What lies in a place, and so goes when another one is chosen. */
export const within: Partial<Record<keyof Places, (keyof Places)[]>> = {
  strSf: ['strCs', 'strQx', 'strPq'],
  strCs: ['strQx', 'strPq'],
  strQx: ['strPq'],
  // Another estate brings its own district and area.
  strXqmc: ['strQx', 'strPq', 'strDzmc', 'strDymc', 'strFh'],
  strDzmc: ['strDymc', 'strFh'],
  strDymc: ['strFh'],
}

/** What a picker is told about the form that opens it. */
interface Opener {
  strYmlx: string
  places: Places
  /** Position of the row that takes an estate's address. */
  DzIndex: number
  /** How employees are chosen, see `bmyglx` of the employee picker. */
  bmyglx: string
}

/** How a value is entered. */
export type Control =
  | { by: 'line'; keyboard: 'numeric' | 'decimal' | 'text' }
  | { by: 'area' }
  | { by: 'date' }
  | { by: 'options'; options: readonly string[]; several?: boolean }
  /** Can only be read here; the note says why. */
  | { by: 'text'; note: string; shown?(value: string): string }
  | {
      by: 'picker'
      page: string
      query(row: FormRow, opener: Opener): Record<string, unknown>
      /** Where the value lives when it isn't the row's own, and where a copy of it goes. */
      place?: keyof Places
      copy?: keyof Places
      prompt?: string
    }

/** The place that a field shows, and that which it only hands on as well. */
export const shownPlace = (control: Control) => (control.by === 'picker' ? control.place : undefined)
export const heldPlace = (control: Control) =>
  control.by === 'picker' ? (control.place ?? control.copy) : undefined

type BasicKind =
  | '数字'
  | '小数'
  | '文本'
  | '大文本'
  | '富文本'
  | '日期'
  | '选择是否'
  | '选择有无'
  | '单选录入'
  | '多选录入'
  | '部门名称'
  | '员工名称'
  | '省份'
  | '城市'
  | '区县'
  | '片区'
  | '客户选择'

/** The kinds of input that the service knows; a field of any other kind is a line of text or a linked record. */
type FieldInputKind =
  | BasicKind
  | '小区选择'
  | '栋座选择'
  | '单元选择'
  | '房号选择'
  | '区间选择'
  | '小区多选'
  | '区县多选'
  | '片区多选'

type Picker = Extract<Control, { by: 'picker' }>

const picker = (page: string, query: Picker['query'], more: Partial<Picker> = {}): Picker => ({
  by: 'picker',
  page: `/pages/SelectList/${page}/${page}`,
  query,
  ...more,
})

const listOfValues = (page: string) => picker(page, row => ({ strsmc: row.csxzmc, strXzValue: row.khvalue }))

const region = (level: number, place: keyof Places) =>
  picker(
    'SfcsqxpqList',
    ({ sfcslx }, { places: { strSf, strCs, strQx, strPq } }) => ({
      strLx: sfcslx || level,
      strSf,
      strCs,
      strQx,
      strPq,
    }),
    { place },
  )

const partOfEstate = (strLx: number, place: keyof Places) =>
  picker(
    'DzDyFhSelect',
    (_, { places: { strXqmc, strDzmc, strDymc } }) => ({ strLx, strXqmc, strDzmc, strDymc }),
    { place },
  )

/** The kinds that every form has. */
export const basicKinds = {
  数字: { by: 'line', keyboard: 'numeric' },
  小数: { by: 'line', keyboard: 'decimal' },
  文本: { by: 'line', keyboard: 'text' },
  大文本: { by: 'area' },
  富文本: { by: 'area' },
  日期: { by: 'date' },
  选择是否: { by: 'options', options: ['是', '否'] },
  选择有无: { by: 'options', options: ['有', '无'] },
  单选录入: listOfValues('DanXList'),
  多选录入: listOfValues('DuoXList'),
  部门名称: picker('BmygSelect', () => ({ bmyglx: '1' })),
  员工名称: picker('BmygSelect', (_, { bmyglx }) => ({ bmyglx })),
  省份: region(1, 'strSf'),
  城市: region(2, 'strCs'),
  区县: region(3, 'strQx'),
  片区: region(4, 'strPq'),
  客户选择: picker(
    'KhxxSelect',
    // In the customer form the plain name stands for the parent customer, which has no row.
    (_, { strYmlx }) => ({ strYmlx: strYmlx === 'khxxadd' ? 'khxxadd2' : strYmlx }),
    { prompt: '点击选择客户信息' },
  ),
} satisfies Record<BasicKind, Control>

/** With those that need the company's estates. */
export const inputKinds = {
  ...basicKinds,
  小区选择: picker(
    'XqSelect',
    (_, { places: { strXqmc, strQx, strPq }, DzIndex }) => ({ strXqmc, strQx, strPq, DzIndex }),
    { place: 'strXqmc' },
  ),
  栋座选择: partOfEstate(1, 'strDzmc'),
  单元选择: partOfEstate(2, 'strDymc'),
  房号选择: partOfEstate(3, 'strFh'),
  区间选择: picker('QjSelect', row => ({
    strXzcs: row.xzcs,
    strZdmc: row.xmmc,
    strXzValue: row.khvalue,
  })),
  小区多选: picker('XqDSelect', row => ({ strXqmc: row.khvalue })),
  区县多选: picker(
    'QxPqDSelect',
    row => ({ strLx: 1, strCs: row.strDefaultCs, strZdmc: row.xmmc, strXzValue: row.khvalue }),
    { copy: 'strQxDouble' },
  ),
  片区多选: picker(
    'QxPqDSelect',
    (row, { places }) => ({
      strLx: 2,
      strCs: places.strQxDouble,
      strZdmc: row.xmmc,
      strXzValue: row.khvalue,
    }),
    { copy: 'strPqDouble' },
  ),
} satisfies Record<FieldInputKind, Control>

export type InputKinds = Partial<Record<string, Control>>

const line: Control = { by: 'line', keyboard: 'text' }

/** A record of another form. */
export const linkedRecord = picker('ZnjlSelect', row => ({ mkmc: row.txfs, bdid: row.nbdid }), {
  prompt: '点击选择信息',
})

export function controlOf(row: FormRow, kinds: InputKinds = inputKinds): Control {
  const control = kinds[row.txfs]
  // Records, ranges and options that the company hasn't defined can't be chosen, only typed.
  if (!control) return row.sfqt === '1' && row.nbdid ? linkedRecord : line
  if (row.txfs === '区间选择' && !row.xzcs) return line
  if (control.by !== 'line' || !row.xzcs || !row.selectlist.length) return control
  return {
    by: 'options',
    options: row.selectlist,
    several: row.txfs === '文本' && row.kdl.includes('_check_'),
  }
}

/** What an empty field says. */
export function promptOf(row: FormRow, control: Control) {
  if (control.by === 'picker' && control.prompt) return control.prompt
  return (control.by === 'line' || control.by === 'area' ? '请输入' : '请选择') + row.btxts
}
