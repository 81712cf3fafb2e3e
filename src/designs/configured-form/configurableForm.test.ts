/*
 * Draws configured forms on a page of the real page stack and uses them as a user would, by
 * typing, choosing and going back. `show` mounts the form, loads its fields and hands back the
 * form, its page and `sent`, which splits the first chunk of the request into values. The tests
 * cover when `entered` is called, how a change of `kinds` reaches an open form, and what the
 * options do to stored fields.
 */
import '@/routes'
import { fireEvent, render, screen } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { openPage, openPageKey, relaunch, stack, userGoesBack } from '@/framework/pages'
import { type ConfigurableForm as Form, useConfigurableForm } from './configurableForm'
import ConfigurableForm from './ConfigurableForm.vue'
import type { FieldSettings } from './fieldSettings'
import { type InputKinds, inputKinds } from './inputKinds'

type Options = Parameters<typeof useConfigurableForm>[0]

/** Shows a form with these fields on a page of its own. */
async function show(fields: FieldSettings[], more: Partial<Options> = {}) {
  // Must come before `stack[0]` is read below: the form's page is the one that this puts there.
  relaunch('/packageC/pages/Znbd/ZnjlAdd/ZnjlAdd')
  let form!: Form
  const value = fields.map(field => ({ txfs: '文本', ...field }))
  const page = defineComponent(() => {
    form = useConfigurableForm({
      strYmlx: 'znjladd',
      settings: [async () => ({ code: '1000', message: '', value })],
      chunks: 1,
      ...more,
    })
    return () => h(ConfigurableForm, { form })
  })
  const open = stack[0]!
  render(page, { global: { provide: { [openPageKey as symbol]: open } } })
  open.hasLoaded()
  // The rows exist only after this, so tests can look for inputs as soon as `show` returns.
  await form.fields.load()
  return { form, open, sent: async () => (await form.requestFields())?.strMpdata0?.split(',@,') }
}

test('a page hears of each value once it is entered, as the form shows it', async () => {
  const heard: string[] = []
  const { open } = await show(
    [{ zdmc: '名称' }, { zdmc: '朝向', xzcs: '1', selectxx: '南,北' }, { zdmc: '省', txfs: '省份' }],
    { entered: row => heard.push(`${row.zdmc}=${row.khvalue}`) },
  )
  const name = screen.getByLabelText('名称')
  await fireEvent.focus(name)
  await fireEvent.update(name, '翠湖')
  // Typing alone reports nothing; leaving the field does, and leaving it again unchanged adds no
  // second entry.
  expect(heard).toEqual([])
  await fireEvent.blur(name)
  await fireEvent.focus(name)
  await fireEvent.blur(name)
  await fireEvent.click(screen.getByLabelText('朝向'))
  await fireEvent.click(screen.getByText('北'))
  await fireEvent.click(screen.getByLabelText('省'))
  // Back from the picker with nothing chosen: the row's value is the same as before, so nothing is
  // reported.
  userGoesBack()
  await fireEvent.click(screen.getByLabelText('省'))
  // Stands in for the picker, which writes the place into the fields of the page below; the form
  // copies it into the row when its page shows again.
  open.fields.strSf = '浙江省'
  userGoesBack()
  // A page that no field opened leaves nothing to compare on return, so the province is not
  // reported twice.
  openPage('/pages/my/my')
  userGoesBack()
  expect(heard).toEqual(['名称=翠湖', '朝向=北', '省=浙江省'])
})

test('a kind can change its control while the form is open', async () => {
  const kinds = reactive<InputKinds>({ ...inputKinds })
  const { sent } = await show([{ zdmc: '栋座', txfs: '栋座选择', mrz: '3幢' }], { kinds })
  expect(screen.getByText('3幢')).toBeTruthy()
  // The row keeps its value while its control changes from a picker to a typed line, found by its
  // new prompt.
  kinds.栋座选择 = { by: 'line', keyboard: 'text' }
  await fireEvent.update(await screen.findByPlaceholderText('请输入栋座'), '8幢')
  expect(await sent()).toEqual(['8幢'])
})

test('stored fields can be read only, locked, or left out of the request', async () => {
  const { sent } = await show(
    [
      { zdmc: '说明', txfs: '富文本', value: '第一行\t', sfbt: '1' },
      { zdmc: '编号', value: '0' },
      { zdmc: '备注', value: '' },
      { zdmc: '业主', txfs: '客户选择', value: '' },
      { zdmc: '介绍人', txfs: '客户选择', value: '张三', valuefloatint: '7' },
    ],
    {
      kinds: {
        ...inputKinds,
        富文本: { by: 'text', note: '(只读)', shown: text => text.replaceAll('\t', '') },
      },
      // Locking a field only disables its input: "0" is still sent.
      editable: ({ zdmc }) => zdmc !== '编号',
      sends: ({ txfs }) => txfs !== '富文本',
      sendsEmpty: ({ txfs }) => txfs !== '客户选择',
    },
  )
  expect(screen.getByText('(只读)').nextElementSibling!.textContent).toBe('第一行')
  expect(screen.getByLabelText('编号')).toHaveProperty('disabled', true)
  // The required text is left out by `sends`, the empty remark goes as an empty string, the empty
  // customer is dropped by `sendsEmpty`, and the other goes with its id.
  expect(await sent()).toEqual(['0', '', '张三&7'])
})
