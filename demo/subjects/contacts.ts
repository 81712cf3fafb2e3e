/*
 * Describes the contact form, fills a table with example contacts and handles reading, adding and
 * changing them. Rights aren't kept with a contact but follow from the customer it belongs to. On
 * saving, valuesOf() unpacks and cross-checks the two blocks of the form, refusal() looks for a
 * reason against the result, and only then is the table touched. The form is part of the company's
 * data, so the fields that a request may fill differ between companies.
 */
import type { Company, Subject } from '../company.ts'
import { at } from '../dates.ts'
import {
  chunkNames,
  exampleValues,
  type Field,
  field,
  mainBlock,
  pairs,
  sentValues,
  supplementaryBlock,
  turn,
  writeValues,
} from '../formFields.ts'
import { Misuse, none, ok, operations, refused, type Reply } from '../operations.ts'
import { customerOf, mayOnCustomer, maySee } from './customers.ts'
import type { Employee } from './staff.ts'

/** A person to talk to about an object, with a text for each field of the contact form. */
interface Contact {
  id: string
  /**
   * "6" marks a customer, the only kind that refusal() lets through; bdbh is then the customer's
   * id.
   */
  bdlb: string
  bdbh: string
  /** Name, form of address and mobile number. */
  lxrmc: string
  lxrcw: string
  sjhm: string
  /**
   * The other values are reached by the name of their form field. This signature also obliges the
   * named properties to be strings.
   */
  [field: string]: string
}

declare module '../company.ts' {
  interface Company {
    contacts: Contact[]
    /** The fields of the contact form; the second company has set up only a few. */
    contactForm: { main: Field[]; supplementary: Field[] }
  }
}

/**
 * A function, because 名下房源 takes its type and nbdid from the company's first form, which must
 * exist by then. The order matters: the short form consists of the first three entries.
 */
const main = (company: Company) => [
  field('联系人姓名', 'lxrmc', '文本', { sfbt: '1' }),
  field('称谓', 'lxrcw', '文本', { mrz: '先生' }),
  field('手机号码', 'sjhm', '文本', { sfbt: '1' }),
  field('与客户关系', 'gx', '单选录入', { csxzmc: '联系人关系' }),
  field('决策角色', 'jcjs', '多选录入', { csxzmc: '决策角色' }),
  field('身份证号码', '身份证号码', '文本', { examples: '330101198507070014 33010119920303002X' }),
  field('年龄', 'nl', '数字', { dw: '岁', examples: '34 41 29 57' }),
  field('月收入', 'ysr', '小数', { dw: '万元', examples: '1.8 2.5 3.2' }),
  field('生日', 'sr', '日期'),
  field('预算范围', 'ysfw', '区间选择', { dw: '万元', xzcs: '100~1000~50', examples: '200~350 300~不限' }),
  field('是否主要联系人', 'sfzy', '选择是否', { mrz: '是' }),
  field('有无微信', 'ywwx', '选择有无'),
  field('省份', 'sf', '省份', { mrz: '浙江省' }),
  field('城市', 'cs', '城市', { mrz: '杭州市' }),
  field('区县', 'qx', '区县'),
  field('片区', 'pq', '片区'),
  field('居住小区', 'xqmc', '小区选择'),
  field('栋座', 'dzmc', '栋座选择'),
  field('单元', 'dymc', '单元选择'),
  field('房号', 'fh', '房号选择'),
  field('地址', '地址', '文本'),
  field('关注小区', 'gzxq', '小区多选'),
  field('关注区县', 'gzqx', '区县多选'),
  field('关注片区', 'gzpq', '片区多选'),
  field('对接部门', 'djbm', '部门名称'),
  field('对接员工', 'djyg', '员工名称'),
  field('推荐人', 'tjr', '客户选择'),
  field('名下房源', 'mxfy', company.forms[0]!.mkmc, { nbdid: company.forms[0]!.id }),
  field('沟通要点', 'gtyd', '大文本', { examples: '说话直接，喜欢看数据。 先发资料，再约时间。' }),
  field('备注', 'bz', '富文本', { examples: '午休时间不要打扰。' }),
]

const supplementary = [
  field('籍贯省份', 'jgsf', '省份'),
  field('职业', 'zy', '文本', { examples: '教师 工程师 个体经营' }),
]

/** Two of three customers have contacts, the first has three; the one without a status has none. */
function seedContacts(company: Company): Contact[] {
  // Values are made for the full form, even where the company's contactForm is shorter.
  const fields = [...main(company), ...supplementary]
  // Here i counts all customers, in the next line only the chosen ones, which get 3, 2, 1, 2, 1
  // and so on contacts.
  const withContacts = company.customers.filter((one, i) => one.zt && i % 3 < 2)
  const perCustomer = withContacts.flatMap((customer, i) => Array(i ? 1 + (i % 2) : 3).fill(customer))
  // The example values come first so that the entries below replace those of the same name. The
  // mobile numbers go up by 13, from 13900011001 to 13900011014, so no two are alike, as refusal()
  // demands when saving.
  return perCustomer.map((customer, i) => ({
    ...exampleValues(company, fields, i),
    id: company.newId(),
    bdlb: '6',
    bdbh: customer.id,
    sr: at(-11000 - i * 100, '00:00'),
    lxrmc: turn(['李', '陈', '王', '周', '何'], i) + turn(['先生', '晓梅', '建军', '佳', '文静'], i * 2 + 1),
    lxrcw: turn(['先生', '女士'], i),
    sjhm: `1390001${1001 + i * 13}`,
    tjr: turn(company.customers, i + 5).khmc,
    // What a link holds whose record was never chosen.
    mxfy: i ? turn(company.records, i).title : '编号为空',
  }))
}

const packing = ['strMparameter', 'strMpdata', ...chunkNames('', 4)] as const
const packingOfMore = ['strMparameterbc', 'strMpdatabc', ...chunkNames('bc', 4)] as const

/** The sent values of both blocks. The joined texts hold all of them, the chunks the first forty of a block. */
function valuesOf(company: Company, sent: Record<string, string>): Record<string, string> {
  const { main, supplementary } = company.contactForm
  // "" stands for the main block and "bc" for the supplementary one; the same ending picks the
  // block's fields out of the request.
  const blocks = (['', 'bc'] as const).map(part => {
    const fields = part ? supplementary : main
    const all = pairs(sent[`strMparameter${part}`]!, sent[`strMpdata${part}`]!, fields)
    // Comparing the entries as JSON covers names, values and their order. Of 45 values the first
    // 40 must agree with the chunks, of three all three.
    const first = Object.entries(all).slice(0, 40)
    if (JSON.stringify(Object.entries(sentValues(sent, part, 4, fields))) !== JSON.stringify(first))
      throw new Misuse('The chunks of the contact form hold other values than its joined texts')
    return all
  })
  // Both blocks end in one flat record; for a name in both, the supplementary value would win.
  return Object.assign({}, ...blocks)
}

/** Why a contact can't be saved as it was sent. */
function refusal(
  company: Company,
  user: Employee,
  right: '新增' | '修改',
  { bdlb, bdbh, sjhm }: Partial<Contact>,
  except?: Contact,
): Reply | undefined {
  // A kind other than "6" is answered like a customer that doesn't exist.
  const customer = bdlb === '6' ? customerOf(company, bdbh!) : undefined
  if (!customer) return refused('0001', '该客户不存在')
  // Adding a contact counts as changing the customer, so both cases need 修改; `right` only fills in
  // the message.
  if (!mayOnCustomer(company, user, '客户管理', '修改', customer))
    return refused('1001', `没有${right}联系人权限`)
  // The number must be unique among all contacts, not just those of one customer. An empty one
  // isn't compared, and `except` is the stored object itself, so a contact doesn't collide with
  // its own number.
  if (sjhm && company.contacts.some(one => one.sjhm === sjhm && one !== except))
    return refused('0003', '该手机号码已存在，不能重复保存')
}

export const contacts: Subject = {
  tables: {
    contacts: seedContacts,
    contactForm: company =>
      company.dbid === '10021'
        ? { main: main(company), supplementary }
        : { main: main(company).slice(0, 3), supplementary: [] },
  },

  operations: operations({
    GetLxrLrszFv: {
      needs: ['lj', 'strToken'],
      answer: ({ company }) => ok(mainBlock(company.contactForm.main)),
    },
    GetLxrBcxxszFv: {
      needs: ['lj', 'strToken'],
      answer: ({ company }) => ok(supplementaryBlock(company.contactForm.supplementary)),
    },

    GetLxrByIdFv: {
      needs: ['lj', 'token', 'strid'],
      answer({ company, user, fields }) {
        const contact = company.contacts.find(one => one.id === fields.strid)
        // A contact whose customer isn't found or may not be seen gets the same reply as an
        // unknown id.
        const customer = contact && customerOf(company, contact.bdbh)
        return customer && maySee(company, user, customer) ? ok([contact]) : none()
      },
    },

    AddLxrFv: {
      needs: ['lj', 'strToken', ...packing, ...packingOfMore, 'strBdlb', 'strBdbh'],
      answer({ company, user, fields }) {
        const values = valuesOf(company, fields)
        const address = { bdlb: fields.strBdlb, bdbh: fields.strBdbh }
        const refusedFor = refusal(company, user, '新增', { ...values, ...address })
        if (refusedFor) return refusedFor
        // The empty texts stand in for fields that weren't sent. Later entries win, so a sent
        // value can't replace the address or the new id.
        const contact = { lxrmc: '', lxrcw: '', sjhm: '', ...values, ...address, id: company.newId() }
        company.contacts.push(contact)
        return { returnModel: { code: '1000', message: '新增联系人成功', value: contact.id } }
      },
    },

    /** Changes only the fields that it is sent; an empty value empties the field. */
    UpdateLxrFv: {
      needs: ['lj', 'strToken', ...packing, ...packingOfMore, 'strId', 'strBdbh'],
      answer({ company, user, fields }) {
        const contact = company.contacts.find(one => one.id === fields.strId)
        if (!contact) return refused('0001', '该联系人不存在')
        const values = valuesOf(company, fields)
        // The stored contact fills in what wasn't sent, so the customer is taken from it and an
        // unsent number is checked as it stands. The check comes before writeValues(), which is
        // given the stored contact itself.
        const refusedFor = refusal(company, user, '修改', { ...contact, ...values }, contact)
        if (refusedFor) return refusedFor
        const { main, supplementary } = company.contactForm
        writeValues(contact, values, [...main, ...supplementary], false)
        return { returnModel: { code: '1000', message: '修改联系人成功', value: '' } }
      },
    },
  }),
}
