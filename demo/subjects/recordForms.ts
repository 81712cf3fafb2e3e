import type { Company, Subject } from '../company.ts'
import { type Field, field } from '../formFields.ts'
import { ok, operations } from '../operations.ts'

/** How a form's records are entered, searched, listed and chosen, by names of its fields. */
export interface RecordForm {
  fields: Field[]
  /** The fields that a keyword can be searched in, and those that a list shows. */
  searched: string[]
  listed: string[]
  /** The fields that a form takes over from a chosen record. */
  copied: string[]
  /** The forms whose records can be linked to its records, and those that they are matched with. */
  linked: string[]
  matched: string[]
  /** Fields whose value no two records may share, and those that only some people may see. */
  unique: string[]
  confidential: string[]
  /** Each tag's colour number is its place, from 1 on; those after the tenth have none. */
  tags: string[]
  /** Its records belong to pools; they can be put on the company's site; they keep follow-ups and reminders. */
  pools: boolean
  site: boolean
  followed: boolean
  filters: FormFilters
}

/** What else a list can be filtered by. */
interface FormFilters {
  /** The records that a list shows as long as nobody asks for others. */
  shown?: { name: string; relation: '等于' | '不等于'; values: string[] }
  ranges: string[]
  conditions: { name: string; list?: string; options?: string[]; chosen?: string }[]
  /** Kinds of information that a record may have or not. */
  information: string[]
  /** Levels of region, such as ";省份;城市;", with the province and city that a list begins with. */
  regions: string
  province: string
  city: string
  linkedObject: boolean
}

declare module '../company.ts' {
  interface Company {
    /** By form id. */
    recordForms: Record<string, RecordForm>
  }
}

const noFilters: FormFilters = {
  ranges: [],
  conditions: [],
  information: [],
  regions: '',
  province: '',
  city: '',
  linkedObject: false,
}

/** A form that is searched by its first field, unless `more` says otherwise. */
function form(fields: Field[], more: Partial<RecordForm> = {}): RecordForm {
  const names = fields.map(one => one.name)
  return {
    fields,
    searched: names.slice(0, 1),
    listed: names.slice(0, 4),
    copied: names.slice(1, 3),
    linked: [],
    matched: [],
    unique: [],
    confidential: [],
    tags: [],
    pools: false,
    site: false,
    followed: true,
    filters: noFilters,
    ...more,
  }
}

/** A field of each kind that there is. */
const flat = (projects: string) => [
  field('小区名称', '小区名称', '小区选择', { sfbt: '1' }),
  field('栋座', '栋座', '栋座选择'),
  field('单元', '单元', '单元选择'),
  field('房号', '房号', '房号选择'),
  field('地址', '地址', '文本', { sfxg: '1' }),
  field('户型', '户型', '文本', { options: '两室一厅 三室两厅 四室两厅' }),
  field('面积', '面积', '小数', { dw: '㎡', examples: '89.5 128 143.2 76' }),
  field('售价', '售价', '数字', { dw: '万元', examples: '365 1,280 498 296', sfxg: '1' }),
  field('装修', '装修', '文本', { options: '毛坯 简装 精装', sfxg: '1' }),
  field('业主', '业主', '客户选择'),
  field('钥匙', '钥匙', '选择有无', { sfxg: '1' }),
  field('委托日期', '委托日期', '日期'),
  field('带看员工', '带看员工', '员工名称'),
  field('房源编号', '房源编号', '文本', { numbered: { prefix: 'FY' } }),
  field('钥匙编号', '钥匙编号', '文本', { numbered: { prefix: 'YS', typed: true }, sfpc: '1' }),
  field('产权证号', '产权证号', '文本', { sfpc: '1' }),
  field('产权人身份证', '产权人身份证', '文本', { examples: '33010119800101001X 330101199002020021' }),
  field('房源状态', '房源状态', '文本', { options: '在售 已售 暂缓', mrz: '在售' }),
  field('用途', '用途', '文本', { options: '住宅 公寓 别墅', sfpc: '1' }),
  field('独家委托', '独家委托', '选择是否', { mrz: '否', sfpc: '1' }),
  field('朝向', '朝向', '文本', { options: '东 南 西 北', several: true }),
  field('车位数', '车位数', '数字', { dw: '个', examples: '0 1 2', sfxg: '1' }),
  field('房源来源', '房源来源', '单选录入', { csxzmc: '客户来源' }),
  field('卖点', '卖点', '多选录入', { csxzmc: '关注因素', sfxg: '1' }),
  field('可议价', '可议价', '区间选择', { dw: '万元', xzcs: '0~50~5', examples: '5~20 0~10' }),
  field('省份', '省份', '省份'),
  field('城市', '城市', '城市'),
  field('区县', '区县', '区县'),
  field('片区', '片区', '片区'),
  field('换房小区', '换房小区', '小区多选'),
  field('换房区县', '换房区县', '区县多选'),
  field('换房片区', '换房片区', '片区多选'),
  field('维护部门', '维护部门', '部门名称'),
  field('所属项目', '所属项目', '新房项目', { nbdid: projects, sfxg: '1' }),
  field('房源描述', '房源描述', '大文本', {
    examples: '南北通透，采光好。\r\n看房请提前一天预约。 满五唯一，税费少。',
    sfxg: '1',
  }),
  field('房源介绍', '房源介绍', '富文本', { examples: '近地铁，\r\n\t步行五分钟。 对口名校。', sfxg: '1' }),
  field('客户名称', '客户名称', '客户选择'),
  field('业主电话', '业主电话', '文本', { examples: '13900000021 13900000022' }),
  field('联系电话', '联系电话', '文本', { examples: '13900000031 13900000032' }),
  field('物业电话', '物业电话', '文本', { examples: '0571-00000016' }),
  field('底价说明', '底价说明', '大文本', { examples: '业主可让五万。\r\n一次付清可再谈。' }),
]

const project = [
  field('项目名称', '项目名称', '文本', { sfbt: '1', examples: '云栖澜庭 江语宸院 未来之星 山水云邸' }),
  field('均价', '均价', '数字', { dw: '元/㎡', examples: '42,000 38,500 56,800' }),
  field('开盘日期', '开盘日期', '日期'),
  field('项目专员', '项目专员', '员工名称'),
]

const contract = (flats: string) => [
  field('合同编号', '合同编号', '文本', { sfbt: '1', examples: 'TG2024001 TG2024002 TG2024003 TG2024004' }),
  field('托管房源', '托管房源', '房源', { nbdid: flats }),
  field('月租金', '月租金', '数字', { dw: '元', examples: '4,500 6,200 3,800' }),
  field('到期日期', '到期日期', '日期'),
]

const keyLoan = [
  field('借用人', '借用人', '员工名称', { sfbt: '1' }),
  field('用途', '用途', '文本', { options: '带看 量房 保洁' }),
  field('借出日期', '借出日期', '日期'),
  field('是否归还', '是否归还', '选择是否', { mrz: '否' }),
]

const smallAgencyFlats =
  '翠湖花园6幢1202 文三雅居3幢502 学府里2幢301 古荡湾小区8幢402 嘉绿名邸1幢1801 玉泉公寓5幢203 丰潭印象7幢901 文澜府4幢1102'

function seedForms(company: Company): Company['recordForms'] {
  const [flats, projects, contracts, parking, keyLoans] = company.forms.map(one => one.id)
  if (!projects || !contracts || !parking || !keyLoans)
    return {
      [flats!]: form([field('房源名称', '房源名称', '文本', { sfbt: '1', examples: smallAgencyFlats })]),
    }
  return {
    [flats!]: form(flat(projects), {
      searched: ['小区名称', '地址', '房号', '业主', '房源状态'],
      listed: ['小区名称', '栋座', '房号', '户型', '面积', '售价'],
      copied: ['小区名称', '地址', '面积', '售价'],
      linked: [projects, contracts],
      matched: [flats!, projects],
      unique: ['房源编号', '产权证号'],
      confidential: ['房号', '业主', '产权人身份证', '业主电话', '底价说明'],
      tags: [...'急学铁独满钥降新荐优', '拍卖'],
      pools: true,
      site: true,
      filters: {
        shown: { name: '房源状态', relation: '等于', values: ['在售'] },
        ranges: ['面积', '售价'],
        conditions: [
          { name: '房源来源', list: '客户来源' },
          { name: '装修', options: ['毛坯', '简装', '精装'], chosen: '精装' },
        ],
        information: ['跟进'],
        regions: ';省份;城市;区县;片区;',
        province: '浙江省',
        city: '杭州市',
        linkedObject: true,
      },
    }),
    [projects]: form(project),
    [contracts]: form(contract(flats!), { linked: [flats!] }),
    // Nobody has set it up yet.
    [parking]: form([]),
    [keyLoans]: form(keyLoan, {
      searched: [],
      followed: false,
      filters: { ...noFilters, shown: { name: '是否归还', relation: '不等于', values: ['是'] } },
    }),
  }
}

const fieldsOfKind = (company: Company, bdid: string, kind: string) => {
  const found = company.recordForms[bdid]?.fields.filter(one => one.txfs === kind) ?? []
  return ok(found.length ? found.map(({ name }) => ({ zdmc: name })) : '')
}

const followedBy = (texts: string[], mark: string) => texts.map(text => text + mark).join('')

/** What a list of the form's records can be filtered by: seven sets, each in a form of its own. */
function filterSets({ searched, site, filters }: RecordForm) {
  const { shown, ranges, conditions, information, regions, province, city, linkedObject } = filters
  const values = shown?.values ?? []
  return {
    count1: searched.length,
    value1: searched.length
      ? searched.map(zdmc => ({
          zdmc,
          mrz: zdmc === shown?.name ? followedBy(values, ',') : null,
          lbmrxstjzd: shown?.name ?? '',
          lbmrxstjzdgx: shown?.relation ?? '',
          lbmrxstjzdzjh: followedBy(values, ','),
        }))
      : shown
        ? [shown.name, shown.relation, values.join(',')].join('@@@')
        : '',
    count2: ranges.length,
    value2: ranges.length ? ranges.map(zdmc => ({ zdmc })) : '',
    count3: conditions.length,
    value3: conditions.length
      ? conditions.map(({ name, list = '', options = [], chosen = null }) => ({
          zdmc: name,
          csxzmc: list,
          strLx: list ? '1' : '2',
          xzcs: followedBy(options, ','),
          mrz: chosen,
        }))
      : '',
    value4: followedBy(information, ','),
    value5: String(site),
    count6: regions ? 1 : 0,
    value6: regions ? [regions, province, city].join('&&&&') : '',
    value7: String(linkedObject),
  }
}

export const recordForms: Subject = {
  tables: { recordForms: seedForms },

  operations: operations({
    GetZnjlSearchFv: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer({ company, fields }) {
        const names = company.recordForms[fields.strBdid]?.searched ?? []
        return ok(names.length ? names.map(zdmc => ({ zdmc })) : '')
      },
    },
    GetZnjlSearchFv_V2: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer: ({ company, fields }) => ok('', filterSets(company.recordForms[fields.strBdid]!)),
    },
    GetZnjlSearchRqFv: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer: ({ company, fields }) => fieldsOfKind(company, fields.strBdid, '日期'),
    },
    GetZnjlSearchYhFv: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer: ({ company, fields }) => fieldsOfKind(company, fields.strBdid, '员工名称'),
    },
    GetZnjlBqSsXxIdFv: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer: ({ company, fields }) => ok(company.recordForms[fields.strBdid]!.tags.join(',')),
    },

    GetznjlGldxBdidFv: {
      needs: ['lj', 'strToken', 'strGlBdid'],
      answer({ company, fields }) {
        const ids = company.recordForms[fields.strGlBdid]?.linked ?? []
        const linked = company.forms.filter(form => ids.includes(form.id))
        return ok(linked.length ? linked.map(({ id, mkmc }) => ({ myid: id, bdmc: mkmc })) : '')
      },
    },
  }),
}
