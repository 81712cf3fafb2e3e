/*
 * Follows two kinds of meeting with a customer from plan to finished record: a viewing, shared and
 * then reported with a picture, and a visit that a second user audits. Both tests reach their list
 * through the customer's menu with `openList`. What one step saves is what the next one looks for,
 * so the steps can't change places.
 */
import { expect, test } from 'vitest'
import { openPhone, type Phone } from './phone.ts'

/** Opens one of the lists in a customer's menu; the menu may count what is in it. */
async function openList(phone: Phone, list: RegExp) {
  await phone.tap('客户')
  await phone.tap('张志远')
  await phone.tap('更多')
  await phone.tap(list)
}

const photo = {
  name: 'room.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==',
    'base64',
  ),
}

test('an appointment for two records is shared and becomes a viewing with a picture', async () => {
  const phone = await openPhone()
  const { page } = phone
  // The test reads the shared link back from the clipboard, which the browser refuses without this
  // permission.
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  // The pattern is tied only to the end of the words, so a count in front of them does no harm.
  await openList(phone, /约看列表$/)
  await phone.tap(page.getByRole('button', { name: '新增' }).filter({ visible: true }))
  await phone.tap('请选择约看信息')
  await phone.tap('房源')
  await phone.tap('添加')
  for (const place of [0, 1]) await phone.tap(page.locator('.choice').nth(place))
  await phone.tap('保存')
  await phone.tap('请选择时间')
  await phone.tap('21:30')
  await phone.type('请输入分享描述', '地铁口集合')
  await phone.tap('提交')

  await phone.see(/ 21:30/)
  await phone.tap('分享')
  await phone.see('链接已复制到剪贴板')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain('ykxx_bdfx_xcx.html')
  await phone.tap('知道了')

  await phone.tap('转带看')
  await phone.type('请输入带看评价', '两套都满意')
  // The wait has to be set up before the tap that opens the chooser, or its event could pass
  // unheard.
  const chooser = page.waitForEvent('filechooser')
  await phone.tap(page.getByRole('button', { name: '添加图片' }))
  await (await chooser).setFiles(photo)
  // Submitting waits until the picked picture stands in the form.
  await page.getByRole('button', { name: '图片1', exact: true }).waitFor()
  await phone.tap('提交')
  await phone.see('约看管理')
  await phone.see('已带看')

  await phone.tapBack()
  await phone.tap('更多')
  await phone.tap(/带看列表$/)
  await phone.see('两套都满意')
  await phone.tap('带看2次')
  await phone.onPage('查看带看')
  // The appointment held two records, so one report has to yield two viewings. Articles of pages
  // beneath are hidden and don't count.
  const records = page.locator('article').filter({ visible: true, hasText: '创建:' })
  await expect.poll(() => records.count()).toBe(2)
}, 60_000)

test('a visit is planned, held, and audited by somebody who may', async () => {
  const phone = await openPhone()
  await openList(phone, /面访列表$/)
  await phone.tap(phone.page.getByRole('button', { name: '新增' }).filter({ visible: true }))
  await phone.tap('请选择预计面访时间')
  await phone.tap('06:30')
  await phone.type('请输入见面地点', '湖滨茶室')
  await phone.tap('提交')
  await phone.see('湖滨茶室')
  await phone.tap('设置已面访')
  await phone.page.locator('.date-field input').filter({ visible: true }).fill('2024-05-06')
  await phone.tap('请选择实际面访时间')
  await phone.tap('07:00')
  await phone.tap('提交')
  await phone.see('2024-05-06 07:00')

  // A second phone, signed in as somebody else, has to find the visit that the first one saved.
  const manager = await openPhone({ as: '陈国栋' })
  // The tiles come after the rest of the home page.
  await manager.see('智能任务')
  await manager.tap('更多')
  await manager.tap('面访')
  await manager.onPage('面访管理')
  // The search by place narrows the list to the one new visit, so the audit button tapped next
  // belongs to it.
  await manager.type('请输入见面地点', '湖滨茶室')
  await manager.tap('搜索')
  await manager.see('共1条记录')
  await manager.tap('审核')
  await manager.tap('确定')
  await manager.see('信息审核成功!')
  await manager.see('已审核')
}, 60_000)
