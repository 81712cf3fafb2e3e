/*
 * Signs in through the login form as a named user and checks that neither the password field nor a
 * back button remains.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('signing in leaves no login page behind the home page', async () => {
  const phone = await openPhone({ as: '' })
  await phone.see('演示账号')
  await phone.signIn('王敏')
  expect(await phone.page.getByPlaceholder('请输入密码').count()).toBe(0)
  expect(await phone.page.getByRole('button', { name: '返回' }).count()).toBe(0)
})
