/*
 * Defines the customer form for each company and answers the requests that read it, add a customer
 * or change one. The form is kept in the `customerForm` table as a main and a supplementary block;
 * the Get operations lay these out, and both saves use the same fields to read what was sent and
 * to write it to the customer. A save makes all its checks before it writes, so a refused one
 * leaves the customers as they were. `customersAt` stands apart and searches by address.
 */
import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import {
  chunkNames,
  type Field,
  field,
  mainBlock,
  sentValues,
  supplementaryBlock,
  writeValues,
} from '../formFields.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { type Customer, customerOf, customerRow, mayOnCustomer, maySee } from './customers.ts'
import { may } from './rights.ts'
import type { Employee } from './staff.ts'

declare module '../company.ts' {
  interface Company {
    /** The fields of the customer form: its main and its supplementary block. */
    customerForm: { main: Field[]; supplementary: Field[] }
  }
}

/**
 * Built for each company because one field takes its label, its type and its `nbdid` from the
 * company's first form. `company.forms` must therefore be filled before this runs; with an empty
 * list it throws.
 */
const main = (company: Company) => [
  field('客户名称', 'khmc', '文本', { sfbt: '1' }),
  field('电话', 'dh', '文本', { sfbt: '1' }),
  field('业务类别', 'ywlb', '单选录入', { sfbt: '1', csxzmc: '业务类别' }),
  field('客户来源', 'khly', '单选录入', { csxzmc: '客户来源' }),
  field('客户等级', 'dj', '文本', { options: 'A B C D', mrz: 'B' }),
  field('商机阶段', 'jd', '单选录入', { csxzmc: '商机阶段' }),
  field('微信号', 'wxh', '文本', { examples: 'demo_wx_01 demo_wx_02 demo_wx_03' }),
  field('身份证号', '身份证号', '文本', { examples: '33010119800101001X 330101199002020021' }),
  field('家庭人口', 'jtrk', '数字', { dw: '人', examples: '2 3 4 5' }),
  field('首付比例', 'sfbl', '数字', { dw: '%', options: '30 40 50 60 100' }),
  field('心理价位', '售价', '小数', { dw: '万元', examples: '285.5 360 428 196.8' }),
  field('需求面积', 'xqmj', '区间选择', { dw: '㎡', xzcs: '50~200~10', examples: '80~120 90~不限 60' }),
  field('需求户型', 'xqhx', '文本', { options: '一室 两室 三室 四室 复式', several: true }),
  field('关注因素', 'gzys', '多选录入', { csxzmc: '关注因素' }),
  field('建档日期', 'clrq', '日期'),
  field('是否首次购房', 'sfscgf', '选择是否', { mrz: '是' }),
  field('本地房产', 'bdfc', '选择有无'),
  field('省份', 'sf', '省份'),
  field('城市', 'cs', '城市'),
  field('区县', 'qx', '区县'),
  field('片区', 'pq', '片区'),
  field('现住小区', 'xqmc', '小区选择'),
  field('栋座', 'dzmc', '栋座选择'),
  field('单元', 'dymc', '单元选择'),
  field('房号', 'fh', '房号选择'),
  field('地址', '地址', '文本'),
  field('意向小区', 'yxxq', '小区多选'),
  field('意向区县', 'yxqx', '区县多选'),
  field('意向片区', 'yxpq', '片区多选'),
  field('服务部门', 'fwbm', '部门名称'),
  field('服务员工', 'fwyg', '员工名称'),
  field('介绍人', 'jsr', '客户选择'),
  field(`意向${company.forms[0]!.mkmc}`, 'yxfy', company.forms[0]!.mkmc, { nbdid: company.forms[0]!.id }),
  field('需求描述', 'xqms', '大文本', {
    examples: '希望近地铁，楼层不要太低。 孩子明年上小学，优先学区房。 置换，需先卖掉现有住房。',
  }),
  field('备注', 'bz', '富文本', { examples: '周末方便看房。 工作日晚上联系。' }),
]

/**
 * Unlike the main block, this one array is handed out for all companies, so changing a field in
 * place would reach beyond one of them.
 */
const supplementary = [
  field('工作单位', 'gzdw', '文本', { examples: '城西某软件公司 市属医院 自主创业' }),
  field('工作城市', 'gzcs', '城市'),
  field('回访日期', 'hfrq', '日期'),
]

/** The customer whose phone a save would give to another one too. */
const withSamePhone = (company: Company, dh: string | undefined, except?: Customer) =>
  dh ? company.customers.find(one => one.dh === dh && one !== except) : undefined

/**
 * From the label that a search sends to the customer's property. Labels without an entry here
 * don't narrow the search.
 */
const placeNames: Record<string, string> = { 小区名称: 'xqmc', 栋座: 'dzmc', 单元: 'dymc', 房号: 'fh' }

/** The customers with the same estate, building, unit or room: what the customer form's "查 重" shows. */
export function customersAt(
  company: Company,
  user: Employee,
  fields: { strGjzlx: string; strGjz: string; PageNo: string; PageSize: string },
) {
  // Labels and values belong together by position: "小区名称,@,栋座" with "A,@,3" finds customers whose
  // `xqmc` is "A" and whose `dzmc` is "3", both exactly. An empty `strGjzlx` splits into one
  // unknown label, so everyone the employee may see is found.
  const [labels, values] = [fields.strGjzlx.split(',@,'), fields.strGjz.split(',@,')]
  const found = company.customers.filter(
    one =>
      maySee(company, user, one) &&
      labels.every((label, i) => !placeNames[label] || one[placeNames[label]] === values[i]),
  )
  return page(found, fields, one => {
    const row = customerRow(company, one)
    return { ...row, jlid: one.id, xzxscs: one.khmc, xzldtr: '', xcxlbxsx2: 'khmc,khbh,xqmc,dzmc,dymc,fh' }
  })
}

export const customerForm: Subject = {
  tables: { customerForm: company => ({ main: main(company), supplementary }) },

  operations: operations({
    GetKhxxLrszFv: {
      needs: ['lj', 'strToken'],
      answer: ({ company }) => ok(mainBlock(company.customerForm.main)),
    },
    GetKhxxLrszFv_V1: {
      needs: ['lj', 'strToken'],
      answer: ({ company }) => ok(mainBlock(company.customerForm.main)),
    },
    GetKhxxBcxxszFv: {
      needs: ['lj', 'strToken'],
      answer: ({ company }) => ok(supplementaryBlock(company.customerForm.supplementary)),
    },

    AddKhxxFv_V1: {
      needs: ['lj', 'strToken', 'strGk', 'strsjkhid', ...chunkNames('', 5), ...chunkNames('bc', 5)],
      answer({ company, user, fields }) {
        // No customer exists yet, so the right is asked for without an owner.
        if (!may(company, user, '客户管理', '新增')) return refused('1001', '没有新增客户权限')
        const { main, supplementary } = company.customerForm
        const values = sentValues(fields, '', 5, main)
        const more = sentValues(fields, 'bc', 5, supplementary)
        // Searches all customers, including those the employee may not see. An empty phone matches
        // nobody.
        const known = withSamePhone(company, values.dh)
        // `value` joins id, phone and whether the employee may see that customer, as in
        // "205;13900001149;True".
        if (known)
          return refused('0002', `电话${known.dh}已存在，对应客户编号${known.khbh}`, {
            value: `${known.id};${known.dh};${maySee(company, user, known) ? 'True' : 'False'}`,
          })

        // Taken only after the checks, so a refused save uses up no id. It must be numeric, as the
        // customer number is counted from it: id 300 gives KH20241200.
        const id = company.newId()
        const customer: Customer = {
          id,
          khbh: `KH${20240900 + Number(id)}`,
          khmc: '',
          dh: '',
          gk: fields.strGk,
          syts: fields.strGk === '0' ? '30' : '',
          zt: company.valueLists['客户状态']![0]!,
          sjkhbh: fields.strsjkhid,
          sfzd: '0',
          sftj: '0',
          sfsd: '0',
          scxx: '0',
          whrbh: user.id,
          djrbh: user.id,
          xgrbh: '',
          shrbh: '',
          sdrbh: '',
          djsj: now(),
          xgsj: '',
          shsj: '',
          sdsj: '',
        }
        // Comes after the defaults above, so that sent values replace the blank name and phone.
        writeValues(customer, values, main)
        writeValues(customer, more, supplementary, false)
        // In front, because the table is kept newest first.
        company.customers.unshift(customer)
        return { returnModel: { code: '1000', message: '新增客户成功', value: id } }
      },
    },

    /** Changes only the fields that it is sent. */
    UpdateKhxxFv_V1: {
      needs: ['lj', 'strToken', 'strsjkhid', ...chunkNames('', 5), ...chunkNames('bc', 5), 'strKyid'],
      answer({ company, user, fields }) {
        const customer = customerOf(company, fields.strKyid)
        if (!customer) return refused('0001', '该客户不存在')
        // For a private customer the right depends on who looks after it, so the customer has to
        // be found first.
        if (!mayOnCustomer(company, user, '客户管理', '修改', customer))
          return refused('1001', '没有修改客户权限')
        if (fields.strsjkhid === customer.id) return refused('0003', '上级客户不能是客户自己')
        const { main, supplementary } = company.customerForm
        const values = sentValues(fields, '', 5, main)
        const more = sentValues(fields, 'bc', 5, supplementary)
        // The customer itself is left out, or saving it with its phone unchanged would be refused.
        const known = withSamePhone(company, values.dh, customer)
        if (known) return refused('0002', `电话${known.dh}已存在，对应客户编号${known.khbh}`)

        writeValues(customer, values, main)
        writeValues(customer, more, supplementary, false)
        // Set last, over anything the form wrote. The parent is replaced on each save, so an empty
        // `strsjkhid` removes it.
        Object.assign(customer, { sjkhbh: fields.strsjkhid, xgrbh: user.id, xgsj: now() })
        return { returnModel: { code: '1000', message: '修改客户成功', value: '' } }
      },
    },
  }),
}
