/*
 * Takes one application through its whole life: filed with a large photo of a contract, passed by
 * one colleague, rejected by the next. Three phones are open at once, one for each user, and the
 * first returns to its list at the end to see both decisions. The words given as the purpose of
 * the seal also serve to find the application again in the colleagues' lists.
 */
import { expect, test } from 'vitest'
import { openPhone, type Phone } from './phone.ts'

/** A photo as a phone takes it: too large for most pages, which make it smaller. */
const contract = (phone: Phone) =>
  phone.page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 3000, height: 2000 })
    const context = canvas.getContext('2d')!
    // Many small patches of changing colour compress badly, which keeps the file large. The
    // remainders wrap the positions around the canvas: patch 23 would start at x 3013 and y 2231,
    // and lands at 13 and 231.
    for (let i = 0; i < 6000; i++) {
      context.fillStyle = `hsl(${(i * 47) % 360} 60% 50%)`
      context.fillRect((i * 131) % 3000, (i * 97) % 2000, 60, 40)
    }
    // A data URL is a header, a comma and the base64 text; the caller decodes the part after the
    // comma.
    return canvas.toDataURL('image/jpeg', 0.95).split(',')[1]!
  })

async function openList(phone: Phone) {
  await phone.openModule('我的申请')
  await phone.onPage('我的申请')
}

/** Decides the node whose turn it is, of the application that waits for the user. */
async function review(phone: Phone, decision: string, opinion: string) {
  await openList(phone)
  await phone.tap(phone.page.getByRole('tab').first())
  await phone.tap(
    phone.page.getByRole('button', { name: '全部', exact: true }).filter({ visible: true }).first(),
  )
  await phone.tap('审批状态')
  await phone.tap('需我审批')
  // Found by the purpose that was typed when it was filed, so the two texts must stay the same.
  await phone.tap(phone.page.locator('.list-card').filter({ visible: true, hasText: '加急盖章' }).first())
  await phone.tap(phone.page.getByRole('button', { name: '审核', exact: true }).filter({ visible: true }))
  await phone.tap('标为未审核')
  await phone.tap(decision)
  await phone.type('请输入审批意见', opinion)
  await phone.tap('提交')
  await phone.see('操作成功!')
  await phone.onPage('查看合同用印')
  await phone.see(opinion)
}

test('an application is filed with a readable contract, passes one colleague and is rejected by another', async () => {
  const phone = await openPhone()
  const { page } = phone
  const buffer = Buffer.from(await contract(phone), 'base64')
  await openList(phone)
  await phone.tapAdd()
  await phone.tap('合同用印')
  await phone.type('请输入合同编号', 'YY2024100')
  await phone.type('请输入用印份数', '2')
  await phone.type('请输入用印说明', '加急盖章')
  await phone.pick(['选择文件'], { name: 'contract.jpg', mimeType: 'image/jpeg', buffer })
  await page.getByRole('button', { name: '图片1', exact: true }).waitFor()
  await phone.tap('提交')
  await phone.onPage('查看合同用印')
  const stored = page.locator('.media-face img').filter({ visible: true })
  // The width is 0 until the picture has loaded, hence the polling. The full 3000 pixels show that
  // this form, unlike most pages, did not make the photo smaller.
  await expect.poll(() => stored.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(3000)

  // The order matters: each colleague looks among the applications that wait for them, and the
  // second one's turn follows the first one's approval.
  await review(await openPhone({ as: '李建华' }), '审核通过', '同意用印')
  await review(await openPhone({ as: '陈国栋' }), '驳回', '金额不符')

  // Back over the types in the list, which was told of the new application.
  await phone.tapBack()
  await phone.tapBack()
  await phone.see(/合规审核：陈国栋于.*驳回该申请！/)
  await phone.see(/店长审批：李建华于.*通过该申请!/)
}, 90_000)
