import type { Company, Subject } from '../company.ts'
import { Misuse, ok, operations } from '../operations.ts'

declare module '../company.ts' {
  interface Company {
    /** The lists of values that the company keeps, by name. */
    valueLists: Record<string, string[]>
  }
}

const lists = {
  跟进方式: '电话 微信 面谈 带看 短信 上门拜访',
  客户状态: '有效 意向 已约看 已成交 暂缓 无效',
  业务类别: '买二手房 买新房 租房 卖房',
  客户来源: '门店接待 网络端口 老客户介绍 小区驻守',
  联系人关系: '本人 配偶 父母 子女 朋友',
  决策角色: '出资人 决策人 使用人 参谋',
  关注因素: '学区 地铁 采光 楼层 总价 物业',
  看房反馈: '满意 一般 不满意',
  商机阶段: '初次接触 需求确认 带看中 谈判 签约',
  客户跟进标签: '价格敏感 急需购房 学区需求 置换 投资 首付不足',
  任务类型: '回访 带看 收集资料 签约 过户 其他',
  提醒类型: '回访 带看 生日 合同到期 付款 其他',
  提醒间隔周期: '天 周 月 年',
  支付方式: '转账 刷卡 现金 微信 支付宝 银行承兑汇票 第三方资金监管',
  收款原因: '定金 首付款 佣金 尾款',
  付款原因: '退定金 佣金分成 办证费用 其他',
  合同类型: '买卖合同 租赁合同 代理合同 新房包销合同 二手房合同',
  签到类型: '拜访客户 带看 驻场 培训 考勤打卡',
  外出类型: '拜访 带看 办证 培训 其他',
  知识类型: '制度流程 销售技巧 楼盘资料 政策法规',
  新闻公告类别: '公司公告 业绩喜报 行业新闻 培训通知',
  公告分类: '重要 普通',
  文件类型: '合同 身份证 房产证 户型图 其他',
  员工职务: '置业顾问 高级置业顾问 店长 大区经理 销售总监 总经理',
  范围: '公开 本部门',
  AI模型: '豆包 通用',
  // The first name is one letter longer than the filters show.
  考试题库类型: '新入职置业顾问岗前培训及上岗资格考试总题库 二手房交易 服务礼仪 制度规范',
  难度: '低 中 高',
  答题类型: '单选 多选 填空 问答',
}

function list(company: Company, name: string) {
  const values = company.valueLists[name]
  if (!values) throw new Misuse(`The company keeps no list "${name}"; add it to demo/subjects/valueLists.ts`)
  // An empty list comes as an empty text.
  return ok(values.length ? values.map((mc, i) => ({ id: String(i + 1), mc })) : '')
}

export const valueLists: Subject = {
  tables: {
    valueLists(company) {
      const all = Object.entries(lists).map(([name, values]) => [name, values.split(' ')])
      // The second company has set up no ways of following up or paying.
      const missing = { 跟进方式: [], 支付方式: [] }
      return { ...Object.fromEntries(all), ...(company.dbid === '10858' && missing) }
    },
  },

  operations: operations({
    GetWycsByCsmcFv: {
      needs: ['strLj', 'strsmc'],
      answer: ({ company, fields }) => list(company, fields.strsmc),
    },
    GetWycsByCsmc: {
      needs: ['lj', 'strsmc', 'token'],
      answer: ({ company, fields }) => list(company, fields.strsmc),
    },
    GetWycsFv: {
      needs: ['lj', 'strToken', 'strCsmc'],
      answer: ({ company, fields }) => list(company, fields.strCsmc),
    },
    /** The values as they apply to one object. */
    GetWycsByCsmcBdlbFv: {
      needs: ['strLj', 'strsmc', 'strbdlb', 'strbdbh'],
      answer: ({ company, fields }) => list(company, fields.strsmc),
    },
    /** The company's roles. */
    GetQXByCsmcFv: {
      needs: ['strLj'],
      answer: ({ company }) => ok([...new Set(company.employees.map(one => one.js))].map(jsmc => ({ jsmc }))),
    },
  }),
}
