/*
 * Defines what employees can apply for: each type has fields to fill in, slots for attachments and
 * a chain of review nodes. Seeding takes reviewers from the company's employees and linked fields
 * from its forms, so both must exist by then, and the seeded applications are in turn built from
 * these types. A type serves as a template: an application refers to it by id and copies its
 * nodes, but its fields are looked up here again when the application is shown or changed. One
 * function turns a type into form rows, for a blank form here and for a filled one among the
 * applications.
 */
import type { Company, Subject } from '../company.ts'
import { type Field, field, singleBlock } from '../formFields.ts'
import { none, ok, operations } from '../operations.ts'

/** What an employee can apply for. */
export interface ApplicationType {
  id: string
  lcmc: string
  fields: Field[]
  /** The attachments that an application comes with; "1" = required. */
  slots: { name: string; sfbt: string }[]
  /** Who reviews it, one after another: of each node's reviewers, up to five, one suffices. */
  nodes: { zdmc: string; reviewers: string[] }[]
}

declare module '../company.ts' {
  interface Company {
    applicationTypes: ApplicationType[]
  }
}

/** A field of each kind, and two links: a chosen contract brings the flat that it is about. */
const sealing = ({ forms: [flats, , contracts] }: Company) => [
  field('合同编号', '合同编号', '文本', { sfbt: '1', examples: 'YY2024001 YY2024002 YY2024003' }),
  field('用印份数', '用印份数', '数字', { sfbt: '1', dw: '份', examples: '2 3 4' }),
  field('合同金额', '合同金额', '小数', { dw: '万元', examples: '285.5 360 428' }),
  field('用印日期', '用印日期', '日期'),
  field('用印部门', '用印部门', '部门名称'),
  field('经办员工', '经办员工', '员工名称'),
  field('经办人身份证', '经办人身份证', '文本', { examples: '33010119800101001X' }),
  field('业务类别', '业务类别', '单选录入', { csxzmc: '业务类别' }),
  field('关注因素', '关注因素', '多选录入', { csxzmc: '关注因素' }),
  field('是否加急', '是否加急', '选择是否', { mrz: '否' }),
  field('有无补充协议', '有无补充协议', '选择有无'),
  field('付款方式', '付款方式', '文本', { options: '全款 分期 按揭' }),
  field('印章', '印章', '文本', { options: '公章 合同章 法人章', several: true }),
  field('签约客户', '签约客户', '客户选择'),
  field('托管合同', '托管合同', contracts!.mkmc, { nbdid: contracts!.id }),
  field('托管房源', '托管房源', flats!.mkmc, { nbdid: flats!.id }),
  field('省份', '省份', '省份'),
  field('城市', '城市', '城市'),
  field('区县', '区县', '区县'),
  field('片区', '片区', '片区'),
  field('小区名称', '小区名称', '小区选择'),
  field('栋座', '栋座', '栋座选择'),
  field('单元', '单元', '单元选择'),
  field('房号', '房号', '房号选择'),
  field('地址', '地址', '文本'),
  field('佣金', '佣金', '区间选择', { dw: '万元', xzcs: '0~50~5', examples: '5~20 0~10' }),
  field('涉及小区', '涉及小区', '小区多选'),
  field('涉及区县', '涉及区县', '区县多选'),
  field('涉及片区', '涉及片区', '片区多选'),
  field('用印说明', '用印说明', '大文本', {
    examples: '客户今天下午到店签约，请尽快审批。 一式三份，公司留存一份。',
  }),
  field('备注', '备注', '富文本', { examples: '原件在前台。 盖章后请电话通知。' }),
]

const expenses = [
  field('报销金额', '报销金额', '小数', { sfbt: '1', dw: '元', examples: '128.5 860 2400' }),
  field('费用类别', '费用类别', '文本', { options: '交通 招待 办公' }),
  field('发生日期', '发生日期', '日期'),
  field('费用说明', '费用说明', '大文本', { examples: '带客户看房往返打车。 门店采购打印纸。' }),
]

const meeting = [
  field('会议室', '会议室', '文本', { options: '一楼小会议室 二楼大会议室' }),
  field('使用日期', '使用日期', '日期'),
  field('会议主题', '会议主题', '文本', { examples: '周例会 新人培训' }),
]

/** One more than a request has room for. */
const inventory = Array.from({ length: 41 }, (_, i) => field(`资产${i + 1}`, `资产${i + 1}`, '数字'))

function seedTypes(company: Company): ApplicationType[] {
  // Other companies get an empty list, which makes the list request answer `none()` and leaves
  // them without seeded applications.
  if (company.dbid !== '10021') return []
  // The second and third employees become the reviewers, so reordering the employees changes who
  // decides.
  const [, manager, director] = company.employees.map(one => one.id) as [string, string, string]
  const byManager = { zdmc: '店长审批', reviewers: [manager] }
  const byDirector = { zdmc: '总经理审批', reviewers: [director] }
  // `more` is spread last and replaces a default whole: `{}` keeps the manager's single node,
  // while `{ nodes: [] }` leaves nobody to review.
  const type = (lcmc: string, fields: Field[], more: Partial<ApplicationType>): ApplicationType => ({
    id: company.newId(),
    lcmc,
    fields,
    slots: [],
    nodes: [byManager],
    ...more,
  })
  // The order counts, because seeded applications choose among the first three by position; the
  // inventory type gets none.
  return [
    type('合同用印', sealing(company), {
      slots: [
        { name: '合同扫描件', sfbt: '1' },
        { name: '补充材料', sfbt: '0' },
      ],
      nodes: [byManager, { zdmc: '合规审核', reviewers: [director, manager] }, byDirector],
    }),
    type('费用报销', expenses, {}),
    // Nobody has to agree.
    type('借用会议室', meeting, { nodes: [] }),
    type('固定资产盘点', inventory, { nodes: [byDirector] }),
  ]
}

/** The first attachment comes before the fields, the others after them. */
export function fieldRows({ fields, slots }: ApplicationType, more: (field: Field) => object = () => ({})) {
  const described = singleBlock(fields)
  // A text in place of rows counts as no rows, so the attachments of such a type still show.
  const rows = typeof described === 'string' ? [] : described
  // Each slot becomes a list of one row, so that the first can be split off, or default to nothing
  // when there are no slots. Two slots get the ids "900" and "901": "900" goes before the fields,
  // "901" after them.
  const [first = [], ...others] = slots.map(({ name, sfbt }, i) => [
    { id: String(900 + i), gllx: '申请时上传附件', zdmc: name, sfbt, txfs: '文件', sfqt: '0', mrz: null },
  ])
  // Row i has to describe `fields[i]`, since `more` is given the field by position. Its result is
  // spread last, so that a `gldxid` in it replaces the empty one.
  const all = [
    ...first,
    ...rows.map((row, i) => ({ ...row, gllx: '申请时填写项', gldxid: '', ...more(fields[i]!) })),
    ...others.flat(),
  ]
  return all.length ? all : ''
}

/**
 * Gives undefined for an unknown id. Callers that take the id from a request check for that; those
 * that take it from a stored application rely on the type still being there.
 */
export const typeOf = ({ applicationTypes }: Company, id: string) =>
  applicationTypes.find(one => one.id === id)

export const applicationTypes: Subject = {
  tables: { applicationTypes: seedTypes },

  operations: operations({
    GetWdsqLxListFv: {
      needs: ['lj', 'strToken'],
      answer: ({ company: { applicationTypes: types } }) =>
        types.length ? ok(types.map(({ id, lcmc }) => ({ id, lcmc }))) : none(),
    },

    GetWdsqGlzdFv: {
      needs: ['lj', 'strToken', 'strId', 'strSjLx'],
      answer({ company, fields }) {
        const type = typeOf(company, fields.strId)
        return type ? ok(fieldRows(type)) : none()
      },
    },

    /** The kinds of attachment. */
    GetSpsqFjlx: {
      needs: ['lj', 'strToken'],
      answer: () => ok(['合同', '证件', '发票'].map(mc => ({ mc }))),
    },
  }),
}
