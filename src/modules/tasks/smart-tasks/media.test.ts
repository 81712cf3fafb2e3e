/*
 * Checks how smart tasks are shown and how their pictures, videos and attachments are picked,
 * stored and deleted. Apart from the table for taskDetail, each test opens a page on tasks without
 * media, picks files with choose, submits, and then counts requests and stored entries. Several
 * let one upload fail, to see that the files already stored aren't sent twice. Uploads finish some
 * time after the tap, so many results are polled for instead of being read at once.
 */
import { expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { choose, gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../../demo'
import { taskDetail } from './taskDetail'

/**
 * The type matters more than the name or content: it is what tells a video from a picture when the
 * upload operation is chosen.
 */
const picture = (name: string) => new File([name], `${name}.png`, { type: 'image/png' })
const video = (name: string) => new File([name], `${name}.mp4`, { type: 'video/mp4' })

/** Opens a page on tasks that have nothing yet; `ids` are given to the first ones. */
const open = (name: string, ids: string[], prepare?: (demo: Demo) => void) =>
  openApp({
    as: '陈国栋',
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `/packageB/pages/Khxx/${name}/${name}`,
    query: { strRwid: ids.join(), strRwmc: '拍摄' },
    // Both lists are emptied so that the tests can count exactly what they stored themselves.
    prepare(demo) {
      const [company] = demo.companies
      company.objectPictures = []
      company.attachments = []
      ids.forEach((id, i) => Object.assign(company.smartTasks[i]!, { id, xsctp: '1', xscwj: '1', zxzt: '0' }))
      prepare?.(demo)
    },
  })

// Equal first and last days are shown as one. A missing unit is left out of the plan. Without
// yxts, or with 暂无 in it, a task is valid for good, even if it has both dates. Paragraphs become
// lines, and a description of 暂无 becomes empty.
test.each([
  [{ zxrq: '2026-03-01T00:00:00', zxqxrq: '2026-03-01T00:00:00' }, { days: '2026-03-01' }],
  [{ zxrq: '2026-03-01T00:00:00', zxqxrq: '2026-03-04T00:00:00' }, { days: '2026-03-01 至 2026-03-04' }],
  [{ zxrq: '2026-03-01T00:00:00' }, { days: '2026-03-01' }],
  [{ cfrw: '1', jgsz: '3', jgdw: '天' }, { plan: '每3天执行一次' }],
  [{ cfrw: '1', jgsz: '3' }, { plan: '每3执行一次' }],
  [
    { cfrw: '0', strfprq: '2026-01-02', strendrq: '2026-02-01' },
    { plan: '一次性任务', validity: '长期有效' },
  ],
  [
    { yxts: '30', strfprq: '2026-01-02T00:00:00', strendrq: '2026-02-01T00:00:00' },
    { validity: '2026-01-02 至 2026-02-01' },
  ],
  [{ rwsm: '<p>拍摄<b>客厅</b></p><p>各两张</p>' }, { rwsm: '拍摄客厅\n各两张' }],
  [
    { yxts: '暂无', rwsm: '暂无' },
    { validity: '长期有效', rwsm: '' },
  ],
])('a task with %o shows %o', (task, shown) =>
  expect(taskDetail({ id: '1', bdlb: '', bdbh: '', ...task })).toMatchObject(shown),
)

test('a task that could not be read shows that, and nothing of it', async () => {
  // Interrupted before the page opens, because it reads the task straight away.
  await open('ZnrwXq2', ['7'], demo => demo.interrupt('GetZnRwxxByIdFv_V2', { drop: true }))
  await see('网络请求失败，请重试')
  // One of the plans that taskDetail can give, so finding it would mean that details were drawn
  // without a task.
  expect(page().queryByText('一次性任务')).toBeNull()
  await tap('重试')
  await see('任务状态')
})

test('only a picture with a theme has one below it', async () => {
  await open('ZnrwXq2', ['7'], ({ companies: [company] }) => {
    const stored = { bdlb: '25', bdbh: '7', tplj: '/pics/a.png', tpbz: '', sffm: '0', djrbh: '101', djsj: '' }
    // Two pictures alike but for the theme; the one with 暂无 has to appear without a caption.
    company.objectPictures = ['暂无', '完成情况'].map(tpmc => ({ ...stored, id: tpmc, tpmc }))
  })
  await see('完成情况')
  expect(page().queryByText('暂无')).toBeNull()
})

test('pictures are stored under a theme; one that got lost stays and is sent again alone', async () => {
  const { company, demo, asked } = await open('ZnrwXq2', ['7'])
  await see('相关图片')
  await tap(/添加$/)
  // The files come first, and have no themes.
  await choose()
  // The second of these buttons belongs to the pictures, the first to the files.
  page().getAllByText('添加')[1]!.click()
  await see('确定添加相关图片吗？')
  await tap('确定')
  await tap('完成情况')
  await choose(picture('a'), picture('b'))
  await see(/提示:以下图片为上传前的展示图/)
  demo.interrupt('AddImageForAndroidFv_V2', { drop: true })
  await tap('提交')
  await see('未上传')
  // While the uploads run the button is disabled. Waiting for it keeps the count below from being
  // taken too early and the next tap from being lost.
  await expect.poll(() => page().getByText('提交')).toHaveProperty('disabled', false)
  expect(company.objectPictures).toHaveLength(1)
  await tap('提交')
  await expect.poll(() => page().queryAllByText('完成情况')).toHaveLength(2)
  // Two requests in the first round and one in the second, for the lost picture alone.
  expect(asked('AddImageForAndroidFv_V2')).toHaveLength(3)
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)

  await tap('删除')
  await see('确定删除相关图片吗？')
  await tap('确定')
  await see('任务图片删除成功')
  expect(company.objectPictures).toEqual([])
})

// The first file decides for all: with a picture in front the video goes through the operation for
// files, and with a video in front the picture goes through the one for videos.
test.each([
  ['AddFileForAndroidFv_V1', [picture('a'), video('b')], { strTpmc: '', strLx: '' }],
  ['AddFjVideoForAndroidFv', [video('b'), picture('a')], { strSplx: '' }],
])('files are stored alike, as the first of them is: %s', async (operation, files, fields) => {
  const { company, asked } = await open('ZnrwXq2', ['7'])
  await see('相关文件')
  await tap('添加')
  await choose(...files)
  await tap('提交')
  await expect.poll(() => company.attachments).toHaveLength(2)
  const owner = { strBdlb: '25', strBdbh: '7' }
  // The second request is only checked for its owner; that it is listed under the same operation
  // is the point.
  expect(asked(operation)).toMatchObject([{ ...owner, ...fields }, owner])
  await see('相关文件')
})

test('a file can be stored under its company’s only theme, or under none', async () => {
  const { asked } = await open('ZnrwXq2', ['7'], ({ companies: [company] }) => {
    company.mediaThemes['25fj'] = ['验收单']
  })
  // The themes have to be asked for before the button is tapped, or the choice between them might
  // not be offered yet.
  await vi.waitFor(() => expect(asked('GetFjztByIdFv')).toHaveLength(1))
  await tap('添加')
  await tap('确定')
  await see('默认空')
  await tap('验收单')
  await choose(picture('a'))
  await tap('提交')
  await vi.waitFor(() => expect(asked('AddFileForAndroidFv_V1')).toMatchObject([{ strTpmc: '验收单' }]))
})

test('other files can be picked in the place of the former ones, however many these are', async () => {
  const { company } = await open('ZnrwXq2', ['7'])
  await see('相关文件')
  await tap('添加')
  await choose(...['a', 'b', 'c', 'd'].map(picture))
  await tap('重新选择')
  await choose(picture('e'))
  // Four pictures were there, so a second one still showing would mean that the new choice was
  // added to the old.
  await expect.poll(() => page().queryByLabelText('图片2')).toBeNull()
  await tap('提交')
  await expect.poll(() => company.attachments).toHaveLength(1)
})

test('without the one picture that can’t be stored the way back to the task is free', async () => {
  const { demo, company } = await open('ZnrwXq2', ['7'])
  await see('相关图片')
  page().getAllByText('添加')[1]!.click()
  await tap('确定')
  await tap('默认空')
  await choose(picture('a'), picture('b'))
  await see('提交')
  // Only one of the two pictures is refused. The other is stored, which leaves a single picture to
  // delete before the page returns to the task.
  demo.interrupt('AddImageForAndroidFv_V2', { refuse: { code: '1001' } })
  await tap('提交')
  await see('该用户没有上传图片权限')
  await tap('删除图片1')
  await gone('提交')
  expect(company.objectPictures).toHaveLength(1)
})

test.each(['返回', '删除图片1'])('"%s" leads from what was picked to the task', async button => {
  const { asked } = await open('ZnrwXq2', ['7'])
  await see('相关文件')
  await tap('添加')
  await choose(picture('a'))
  await see('提交')
  await tap(button)
  await gone('提交')
  await see('任务状态')
  expect(opened()[0]).toBe('ZnrwXq2')
  // Neither way out may have sent the picked file.
  expect(asked('AddFileForAndroidFv_V1')).toEqual([])
})

test('tasks are handled once, and get all their files even if one is lost on the way', async () => {
  const { company, demo, asked } = await open('ZnrwPlCl2', ['7', '8'])
  await type('请输入处理情况反馈', '已完成')
  await tap('添加视频图片')
  await choose(picture('a'), picture('b'))
  await tap('添加附件')
  await choose(new File(['x'.repeat(3000)], '合同.pdf', { type: 'application/pdf' }))
  // Appears once the attachment is ready, so the submission below doesn't overlap with its
  // preparation.
  await see('附件压缩完毕')
  // Lets the first picture through and loses the second.
  demo.interrupt('AddFileForAndroidFv_V3', { after: 1, drop: true })
  await tap('提交')
  await see('任务已处理。未上传的文件可以删除，或再次提交。')
  expect(opened()[0]).toBe('ZnrwPlCl2')
  // Already told after the first try, since the tasks themselves were handled even though a file
  // is still to come.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
  await tap('提交')
  await see('处理任务成功')
  await pass(500)
  await vi.waitFor(() => expect(opened()[0]).toBe('KhxxList'))

  // A single entry after two submissions: the second only sends what is left of the files.
  expect(asked('ModifyZnRwxxFv')).toMatchObject([{ strRwid: '7,8', strZxzt: '1', strWcqkfk: '已完成' }])
  // 3000 bytes divided by 1024 are 2.93, rounded to 3. One request names both tasks, so the file
  // isn't uploaded for each.
  expect(asked('AddFileForAndroidFv_V2')).toMatchObject([{ strBdbh: '7,8', strWjdx: '3', strSfpl: '1' }])
  // Two pictures in the first round, then the lost one again.
  expect(asked('AddFileForAndroidFv_V3')).toHaveLength(3)
  for (const id of ['7', '8']) {
    expect(company.objectPictures.filter(({ bdbh }) => bdbh === id)).toHaveLength(2)
    expect(company.attachments.filter(({ bdbh }) => bdbh === id)).toHaveLength(1)
  }
})

test('a refused handling sends no files, and can be tried again', async () => {
  const { company, asked } = await open('ZnrwPlCl2', ['7'], ({ companies }) => {
    companies[0].smartTasks[0]!.locked = '正在考核'
  })
  await tap('添加视频图片')
  await choose(video('a'))
  await see('压缩完毕')
  await tap('提交')
  await see('正在考核')
  // Handling comes before the uploads, so a refusal leaves nothing stored on the task.
  expect(company.attachments).toEqual([])
  company.smartTasks[0]!.locked = ''
  await tap('提交')
  await see('处理任务成功')
  // The video picked before the refusal is still there and is sent once, without being picked
  // again.
  expect(asked('AddFjVideoForAndroidFv_V1')).toMatchObject([
    { strSplx: '任务图片', strDkh: '', strSfpl: '1' },
  ])
})

test('a video that has only just been picked is not left out', async () => {
  const { asked } = await open('ZnrwPlCl2', ['7'])
  await tap('添加视频图片')
  await choose(video('a'))
  // Tapped without waiting for 压缩完毕, unlike in the test above, so the submission itself has to
  // wait for the video.
  await tap('提交')
  await see('处理任务成功')
  expect(asked('AddFjVideoForAndroidFv_V1')).toHaveLength(1)
})
