/** The people to sign in as. Their phone numbers and password exist only in the demo company. */
export const demoAccounts = [
  { name: '王敏', phone: '13800000001', password: 'demo1234', role: '置业顾问' },
  { name: '李建华', phone: '13800000002', password: 'demo1234', role: '店长' },
  { name: '陈国栋', phone: '13800000003', password: 'demo1234', role: '总经理，全部权限' },
  { name: '张磊', phone: '13800000004', password: 'demo1234', role: '实习生，权限很少' },
  { name: '何静', phone: '13900000001', password: 'demo1234', role: '另一家公司的销售' },
]
