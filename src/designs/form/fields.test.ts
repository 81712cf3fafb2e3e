import { render, screen } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import type { Department } from '@/designs/company/departments'
import DateField from './DateField.vue'
import PersonField from './PersonField.vue'
import { shareDepartmentTrees } from './personTree'

test('a date without leading zeros is shown as it came, and the calendar opens at it', () => {
  render(DateField, { props: { modelValue: '2024-3-6', label: '截止日期' } })
  expect(screen.getByText('2024-3-6')).toBeTruthy()
  expect(screen.getByLabelText('截止日期')).toHaveProperty('value', '2024-03-06')
})

test('the people of a form come from one department tree', () => {
  const ask = vi.fn(async () => ({ code: '1000', message: '', value: [] as Department[] }))
  const field = (title: string) => h(PersonField, { title, ask })
  const form = defineComponent(() => {
    shareDepartmentTrees()
    return () => [field('执行人'), field('交办人')]
  })
  render(form)
  expect(ask).toHaveBeenCalledTimes(1)
})
