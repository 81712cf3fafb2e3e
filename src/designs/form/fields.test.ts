/*
 * Tests three helpers of the forms, each on a small piece of DOM without the app: how a date is
 * shown, how often the departments are loaded, and which field a message is about.
 */
import { render, screen } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import type { Department } from '@/designs/company/departments'
import DateField from './DateField.vue'
import { fieldNamedIn } from './namedField'
import PersonField from './PersonField.vue'
import { shareDepartmentTrees } from './personTree'

test('a date without leading zeros is shown as it came, and the calendar opens at it', () => {
  render(DateField, { props: { modelValue: '2024-3-6', label: '截止日期' } })
  expect(screen.getByText('2024-3-6')).toBeTruthy()
  // A date input takes only padded values, so "2024-3-6" has to become "2024-03-06" there.
  expect(screen.getByLabelText('截止日期')).toHaveProperty('value', '2024-03-06')
})

test('the people of a form come from one department tree', () => {
  // Both fields must get this same function, because the shared trees are kept by the function
  // that loads them.
  const ask = vi.fn(async () => ({ code: '1000', message: '', value: [] as Department[] }))
  const field = (title: string) => h(PersonField, { title, ask })
  const form = defineComponent(() => {
    shareDepartmentTrees()
    return () => [field('执行人'), field('交办人')]
  })
  render(form)
  expect(ask).toHaveBeenCalledTimes(1)
})

// The first message contains both "提醒" and "提醒内容", and the longer one wins. The second matches no
// label, only the text of the empty button. The third matches its label, though not the
// placeholder.
test.each([
  ['请输入提醒内容', '提醒内容'],
  ['请选择带信息', '带看信息'],
  ['请先输入带看评价', '带看评价'],
  ['网络请求失败，请重试', undefined],
])('"%s" is about the field %s', (message, label) => {
  const form = document.createElement('div')
  form.innerHTML = `
    <div class="form-field"><label>提醒</label></div>
    <div class="form-field"><label>提醒内容</label><textarea placeholder=""></textarea></div>
    <div class="form-field"><label>带看信息</label><button class="chosen empty">请选择带信息</button></div>
    <div class="form-field"><label>带看评价</label><textarea placeholder="请输入带看评价"></textarea></div>`
  expect(fieldNamedIn(message, form)?.querySelector('label')!.textContent).toBe(label)
})
