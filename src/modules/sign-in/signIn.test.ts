import { within } from '@testing-library/vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { resumeSession } from '@/service/session'
import { choose, gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import { day } from '../../../demo/dates'
import { addressAt } from '../../../demo/subjects/maps'

const folder = '/packageD/pages/Qdxx'
const record = { strBdlb: '14', strBdbh: '301', strBdid: '31', strBdmc: '房源' }

/** Where the phone is, or how it refuses to say so: 1 forbidden, 3 not in time. */
let phone: { latitude: number; longitude: number } | { code: number }
const positions = vi.fn((found: (position: object) => void, failed: (error: object) => void) =>
  'code' in phone ? failed(phone) : found({ coords: phone }),
)
const [first, second] = [
  { latitude: 30.2805, longitude: 120.125 },
  { latitude: 30.3005, longitude: 120.155 },
]
beforeEach(() => {
  phone = first
  positions.mockClear()
  Object.defineProperty(navigator, 'geolocation', {
    configurable: true,
    value: { getCurrentPosition: positions },
  })
})

const photo = () => new File(['photo'], 'photo.jpg', { type: 'image/jpeg' })
const back = () => page().getByLabelText('返回').click()
const button = (name: string) => page().getByRole('button', { name })

const openSign = (more: Parameters<typeof openApp>[0] = {}) => openApp({ at: `${folder}/Sign/Sign`, ...more })

test('who signs in at one customer and then at the next leaves two places', async () => {
  const { company, asked } = await openSign()
  await see(/今日已签到/)
  await see(/^浙江省杭州市/)
  expect(positions).toHaveBeenCalledWith(
    expect.anything(),
    expect.anything(),
    expect.objectContaining({ enableHighAccuracy: true, maximumAge: 0 }),
  )

  button('签到').click()
  await see('拜访客户')
  await tap('点击选择客户信息')
  await tap('李建国')
  await see(/^KH/)
  await type('备注', '带看三套')
  await tap('添加图片')
  await choose(photo())
  await tap('提交')
  await see('我知道了')
  const [sent] = asked('AddYgQdjlFv_V2')
  expect(Object.keys(sent!)).toEqual(
    'lj strDdmc strDddz strJingdu strWeidu strBmbh strYgbh strBdlb strBdbh strLx strBz strQdlx'.split(' '),
  )
  expect(sent).toMatchObject({ strBdlb: '6', strBdbh: '201', strLx: '拜访客户', strQdlx: '1' })
  expect(asked('AddImageForAndroidQdFv_V1')).toMatchObject([
    { strBdlb: '12', strBdbh: company.signIns[0]!.id, strTpmc: '签到图片', strQdlx: '1', strBz: '带看三套' },
  ])
  await pass(1500)
  expect(opened()[0]).toBe('myfootprint')

  phone = second
  back()
  await see('4')
  button('签到').click()
  await see('拜访客户')
  await tap('提交')
  await see('我知道了')
  expect(company.signIns.slice(0, 2).map(one => one.dddz)).toEqual(
    // The map's positions lie a little beside those of the phone.
    asked('AddYgQdjlFv_V2')
      .map(({ strWeidu, strJingdu }) => addressAt(Number(strWeidu), Number(strJingdu)).dddz)
      .reverse(),
  )
  expect(company.signIns[0]!.dddz).not.toBe(company.signIns[1]!.dddz)
})

test('the second key serves when the first is missing, refused or lost', async () => {
  for (const fails of ['missing', 'lost', 'refused']) {
    const { asked } = await openSign({
      prepare(demo) {
        if (fails === 'missing') delete demo.companies[0].mapKeys['0']
        if (fails === 'lost') demo.interrupt('GetMapKeyFv_V1', { drop: true })
        if (fails === 'refused')
          demo.interrupt('GetMapKeyFv_V1', {
            body: JSON.stringify({ returnModel: { code: '1000', value: 'withdrawn' } }),
          })
      },
    })
    await see(/^浙江省杭州市/)
    expect(asked('GetMapKeyFv_V1').map(({ stLx }) => stLx)).toEqual(['0', '1'])
  }
})

test('without a key the user may try once more, and then learns that it’s no use', async () => {
  const { company, asked } = await openSign({ prepare: demo => (demo.companies[0].mapKeys = {}) })
  await see('地图调用失败，请重新进入页面')
  button('签到').click()
  await see('确定刷新页面吗?')
  await tap('确定')
  await expect.poll(() => asked('GetMapKeyFv_V1').map(({ stLx }) => stLx)).toEqual(['0', '1', '1'])
  button('签到').click()
  await expect.poll(() => page().getAllByText('地图调用失败，请重新进入页面')).toHaveLength(2)
  expect(asked('GetMapKeyFv_V1')).toHaveLength(3)

  company.mapKeys = { '0': 'demo-map-key-0' }
  await tap('足迹')
  back()
  await see(/^浙江省杭州市/)
})

test.each([
  [{ code: 1 }, '请在手机设置中允许使用位置信息'],
  [{ code: 3 }, '地图调用失败，请重新进入页面'],
  // Where the map has no address.
  [{ latitude: 10, longitude: 10 }, '地图调用失败，请重新进入页面'],
])('a phone at %j: "%s"', async (where, text) => {
  phone = where
  await openSign()
  await see(text)
  await see(/今日已签到/)
})

test('a tap waits for the attempt under way', async () => {
  await openSign({ prepare: demo => demo.interrupt('GetMapKeyFv_V1', { delay: 1000 }) })
  await tap('签到')
  expect(page().queryByText('确定刷新页面吗?')).toBeNull()
  await expect.poll(() => opened()[0], { timeout: 5000 }).toBe('SignAdd')
})

const place = { address: '文一路8号', strDdmc: '翠苑店', longitude: 120.13, latitude: 30.28 }
const openForm = (more: Parameters<typeof openApp>[0] = {}) =>
  openApp({ at: `${folder}/SignAdd/SignAdd`, query: place, above: `${folder}/Sign/Sign`, ...more })

test('the type decides what a sign-in is about', async () => {
  const { asked, company } = await openForm()
  await tap('点击选择客户信息')
  await tap('李建国')
  await tap('拜访客户')
  await tap('考勤打卡')
  expect(page().queryByText('客户编号')).toBeNull()
  await tap('提交')
  await see('我知道了')
  expect(asked('AddYgQdjlFv_V2')[0]).toMatchObject({ strBdlb: '', strBdbh: '', strQdlx: '1' })

  await openForm()
  const [one, other] = company.forms
  await tap('拜访客户')
  await tap(one!.mkmc)
  await tap('添加')
  expect(opened()[1]).toMatchObject({ selectstrid: '', strBdid: one!.id })
  const [row] = await page().findAllByRole('button', { pressed: false })
  row!.click()
  await tap('保存')
  await see('签到类型')
  await expect.poll(() => page().queryAllByLabelText(/^删除/)).toHaveLength(1)
  await tap('签到类型')
  await tap(other!.mkmc)
  await expect.poll(() => page().queryAllByLabelText(/^删除/)).toHaveLength(0)
})

test('one company wants a photo with each sign-in', async () => {
  const { asked } = await openForm()
  localStorage.setItem('dbid', JSON.stringify('11568'))
  resumeSession()
  await see('拜访客户')
  await tap('提交')
  await see('请选择带看图片')
  expect(asked('AddYgQdjlFv_V2')).toEqual([])
})

test('types that don’t come can be asked for again', async () => {
  await openForm({ prepare: demo => demo.interrupt('GetWycsByCsmcFv', { drop: true, times: 2 }) })
  await see('加载失败，点击重试')
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('加载失败，点击重试')
  await tap('驻场')
  await see('驻场')
})

test.each([{ drop: true }, { refuse: { code: '0001' } }, { delay: 60_000 }] as const)(
  'the company’s own types don’t need its forms (%o)',
  async how => {
    const { asked } = await openForm({ prepare: demo => demo.interrupt('GetZnjlQdMenuFv', how) })
    await tap('拜访客户')
    await tap('驻场')
    await tap('提交')
    await see('我知道了')
    expect(asked('AddYgQdjlFv_V2')).toMatchObject([{ strLx: '驻场', strQdlx: '1' }])
  },
)

test('a type of the company’s own and a form may have the same name', async () => {
  const { company, asked } = await openForm({
    prepare: ({ companies: [{ valueLists }] }) => valueLists['签到类型']!.push('房源'),
  })
  const choose = async (place: number) => {
    await tap('签到类型')
    const sheet = within(await page().findByRole('dialog'))
    await expect.poll(() => sheet.queryAllByText('房源')).toHaveLength(2)
    sheet.getAllByText('房源')[place]!.click()
  }
  await see('拜访客户')
  await choose(1)
  await see('添加')
  await choose(0)
  await see('点击选择客户信息')
  await choose(1)
  await tap('添加')
  expect(opened()[1]).toMatchObject({ strMkmc: '房源', strBdid: company.forms[0]!.id })
  await tap('返回')
  await tap('提交')
  await see('我知道了')
  expect(asked('AddYgQdjlFv_V2')).toMatchObject([{ strLx: '房源', strBdlb: '14', strQdlx: '2' }])
})

test('a stored sign-in is never stored again: only its missing photos are', async () => {
  const { demo, company, asked } = await openForm()
  const before = company.signIns.length
  await see('拜访客户')
  for (let i = 0; i < 2; i++) {
    await tap('添加图片')
    await choose(photo())
  }
  demo.interrupt('AddYgQdjlFv_V2', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  demo.interrupt('AddImageForAndroidQdFv_V1', { refuse: { code: '1001' } })
  await tap('提交')
  await tap('不新增')
  await see('该用户没有上传图片权限')
  await see(/内容已保存/)
  await tap('提交')
  await see('我知道了')
  expect(page().queryByText(/图上传进度/)).toBeNull()
  expect(company.signIns).toHaveLength(before + 1)
  expect(company.signIns[0]!.pictures).toHaveLength(2)
  expect(asked('AddImageForAndroidQdFv_V1')).toHaveLength(3)
})

test.each([false, true])('the way back from a stored sign-in is free (photo refused: %j)', async refused => {
  const { demo } = await openForm()
  await see('拜访客户')
  await pass(100)
  await type('备注', '带看三套')
  if (refused) {
    await tap('添加图片')
    await choose(photo())
    demo.interrupt('AddImageForAndroidQdFv_V1', { refuse: { code: '1001' } })
  }
  await tap('提交')
  await see(refused ? /内容已保存/ : '我知道了')
  await gone('该用户没有上传图片权限')
  back()
  await expect.poll(() => opened()[0]).toBe('Sign')
})

test('a second sign-in at one place is stored although the first looks the same', async () => {
  const { demo, company } = await openForm()
  const before = company.signIns.length
  await see('拜访客户')
  await tap('提交')
  await pass(1600)
  await expect.poll(() => opened()[0]).toBe('myfootprint')
  back()
  await tap('签到')
  // The same place, and the connection breaks before anything arrives.
  await see('拜访客户')
  demo.interrupt('AddYgQdjlFv_V2', { drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('我知道了')
  expect(company.signIns).toHaveLength(before + 2)
})

test('the sign-ins of a record, and a further one', async () => {
  const { company, asked } = await openApp({ at: `${folder}/SignSubList/SignSubList`, query: record })
  await expect.poll(() => page().queryAllByText('浙江省杭州市西湖区翠苑街道文一路翠湖...')).toHaveLength(5)
  await tap('新增')
  await see(/^浙江省杭州市/)
  await type('备注', '取钥匙')
  await tap('提交')
  await pass(600)
  await see('取钥匙')
  expect(company.signIns[0]).toMatchObject({ bdlb: '14', bdbh: '301', lx: '房源' })
  expect(asked('AddYgQdjlFv')[0]).not.toHaveProperty('strQdlx')
  expect(asked('GetPopedomSubMkqxFv')[0]).toMatchObject({ strMkmc: '签到管理', strQxmc: '新增 ' })
})

test('a record without sign-ins says so, whatever the service says of its success', async () => {
  await openApp({
    at: `${folder}/SignSubList/SignSubList`,
    query: record,
    prepare: demo =>
      demo.interrupt('GetZnjlQdxxByIdFv', {
        body: JSON.stringify({ returnModel: { code: '1000', message: '操作成功', value: [] } }),
      }),
  })
  await see('暂无数据')
})

test('at a record nothing is stored without a place', async () => {
  phone = { code: 3 }
  const { asked } = await openApp({
    at: `${folder}/SignZnjlAdd/SignZnjlAdd`,
    query: record,
    above: `${folder}/SignSubList/SignSubList`,
  })
  await tap('提交')
  await see('地图调用失败,请刷新页面！')
  phone = first
  await tap('确定')
  await see(/^浙江省杭州市/)
  expect(asked('AddYgQdjlFv')).toEqual([])
  await tap('提交')
  await see('我知道了')
})

test('the day of a colleague, on the map and in the list', async () => {
  const { asked } = await openApp({
    as: '陈国栋',
    at: `${folder}/myfootprint/myfootprint`,
    prepare({ companies: [{ signIns }] }) {
      for (const one of signIns) if (one.ddmc === '学府里三期') one.ddmc = '学府里<b>3</b>期'
    },
  })
  const labels = () => [...document.querySelectorAll('.leaflet-tooltip')].map(one => one.textContent)
  await expect.poll(labels).toEqual(['文三雅居'])
  await tap('选择查看对象')
  await see('翠苑店')
  await tap('李建华')
  await expect.poll(labels).toHaveLength(10)
  // Names come from other people's phones.
  expect(labels()[1]).toBe('学府里<b>3</b>期')
  expect(document.querySelectorAll('.map-arrow')).toHaveLength(9)
  expect(asked('GetQdglListFv').at(-1)).toMatchObject({ strBmbh: '4', strYgbh: '102', strQdrq: day() })

  await fireScroll()
  // Of twelve one has no position.
  await expect.poll(labels).toHaveLength(11)
  await see('08:05:00')

  await tap('选择查看对象')
  await see('王敏')
  // Whose sign-ins may be seen depends on the user, not on who is shown.
  expect(asked('GetCkqdQx').map(({ strYgbh }) => strYgbh)).toEqual(['103', '103'])
  back()
  await type('日期', day(-300))
  await see('暂无签到信息!')
  expect(labels()).toEqual([])
})

async function fireScroll() {
  const area = document.querySelector('.page:last-of-type .list-area')!
  area.dispatchEvent(new Event('scroll'))
  await pass(1100)
}

test('a department’s manager chooses among its people; the department stays', async () => {
  const { asked } = await openApp({ as: '李建华', at: `${folder}/myfootprint/myfootprint` })
  await tap('选择查看对象')
  await tap('王敏')
  await see('08:05:00')
  expect(asked('GetQdglListFv').at(-1)).toMatchObject({ strBmbh: '4', strYgbh: '101' })

  await openApp({ as: '张磊', at: `${folder}/myfootprint/myfootprint` })
  await tap('选择查看对象')
  await see('没有查看其他员工签到的权限')
})

test('one sign-in, whole', async () => {
  const { company } = await openApp({ at: `${folder}/myfootprint/myfootprint` })
  await tap('浙江省杭州市西湖区古荡街道天目山路2...')
  await see('浙江省杭州市西湖区古荡街道天目山路226号东大...')
  await see('备注信息：')
  const own = company.signIns.find(one => one.bz === '早会后出发')!
  await openApp({ at: `${folder}/SignDetail/SignDetail`, query: { strId: own.id } })
  await see(`${day()} 08:05`)
  await openApp({
    at: `${folder}/SignDetail/SignDetail`,
    prepare: demo => demo.interrupt('GetQdglListFv', { drop: true }),
  })
  await see('网络请求失败，请重试')
  await gone('备注信息：')
})
