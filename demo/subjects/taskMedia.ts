/*
 * Seeds, lists and stores the pictures and files of smart tasks, which are kept among the
 * company's general pictures and attachments under the kind "25" and the task's id. Uploads pass
 * through `forEach`, which calls the storing function once per task, so one file can reach
 * several. Two of them take a batch number, which must come from tasks handled earlier; the third
 * takes the ids themselves. `SmartTask` is imported as a type alone, because `smartTasks.ts`
 * imports functions from here.
 */
import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import { none, ok, operations, refused, type Reply } from '../operations.ts'
import { addPicture, picturesOf } from './albums.ts'
import { addAttachment, attachmentRow, of } from './media.ts'
import type { SmartTask } from './smartTasks.ts'
import { picture, uploadFields } from './uploads.ts'

/* The pictures and files of smart tasks. */

export const filesOf = (company: Company, id: string) => of(company.attachments, '25', id)

/** Half of the tasks that ask for something have it; one has a file of each kind. */
export function seedMedia(company: Company, { id: bdbh, xsctp, xscwj, zxrbh: djrbh }: SmartTask, i: number) {
  const row = { bdlb: '25', bdbh, djrbh, djsj: now(60 * i) }
  // The first four of every eight go without. Of tasks 0 to 7, 1 to 3 ask in vain, 5 has pictures,
  // 6 a file and 7 both.
  const missing = i % 8 < 4
  // Two pictures, the second without a title, which the list of pictures shows as null.
  if (xsctp === '1' && !missing)
    for (const [k, tpmc] of ['任务现场', ''].entries())
      company.objectPictures.push({
        ...row,
        id: company.newId(),
        tpmc,
        tpbz: '',
        tplj: picture(`flat-${i + k}`),
        sffm: '0',
      })
  if (xscwj !== '1' || missing) return
  const paths = ['合同.pdf', '看房视频.mp4', '业主语音.wav', '产证.JPG'].map(name => `/uploads/files/${name}`)
  // Task 7 gets a picture and all four paths, the others just the first path.
  for (const wjlj of i === 7 ? [picture('flat-3'), ...paths] : paths.slice(0, 1))
    company.attachments.push({ ...row, id: company.newId(), wjmc: '', wjdx: '', wjlj, wjlx: '', wjbz: '' })
}

const fileFields = ['strTpmc', 'strBz', 'strLx', 'strWjdx', 'strSfpl'] as const

/** Stores something for each task; nothing if one of them refuses it. */
function forEach(ids: string[] | undefined, store: (strBdbh: string) => Reply): Reply {
  // Meant for an unknown batch number, which gives undefined. Splitting a text by "," gives at
  // least one entry, even for "".
  if (!ids?.length) return refused('0001', '没有这批任务')
  return ids.map(store).find(({ returnModel }) => returnModel.code !== '1000') ?? ok()
}

export const taskMedia: Subject = {
  operations: operations({
    GetZnrwTpxxByIdFv: {
      needs: ['lj', 'strToken', 'strRwid'],
      answer({ company, fields }) {
        const rows = picturesOf(company, '25', fields.strRwid)
        return rows.length ? ok(rows.map(({ tplj, tpmc }) => ({ tplj, tpmc: tpmc || null }))) : none()
      },
    },
    GetZnrwwjxxByIdFv: {
      needs: ['lj', 'strToken', 'strRwid'],
      answer({ company, fields }) {
        const rows = filesOf(company, fields.strRwid)
        return rows.length ? ok(rows.map(one => attachmentRow(company, one))) : none()
      },
    },
    GetFjztByIdFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb'],
      answer({ company, fields }) {
        // The key is the kind with "fj" after it, so "25" looks under "25fj"; a kind without
        // themes counts as having none.
        const names = company.mediaThemes[`${fields.strBdlb}fj`] ?? []
        return names.length ? ok(names.map(mc => ({ mc }))) : none()
      },
    },

    /** What is stored with `strSfpl` "1" reaches every task of a batch: by its number, or by the tasks' ids. */
    AddFjVideoForAndroidFv_V1: {
      at: 'filehost',
      needs: [...uploadFields, 'strSplx', 'strDkh', 'strSfpl'],
      // The copy of the fields carries the task's id in place of the batch number, so the file is
      // stored with the task.
      answer: ({ company, user, fields, file }) =>
        forEach(company.taskBatches[fields.strBdbh], strBdbh =>
          addAttachment(company, user, { ...fields, strBdbh }, file, { wjlx: fields.strSplx }),
        ),
    },
    AddFileForAndroidFv_V3: {
      at: 'filehost',
      needs: [...uploadFields, ...fileFields],
      answer: ({ company, user, fields, file }) =>
        forEach(company.taskBatches[fields.strBdbh], strBdbh =>
          addPicture(company, user, { ...fields, strBdbh }, file),
        ),
    },
    AddFileForAndroidFv_V2: {
      at: 'filehost',
      needs: [...uploadFields, ...fileFields],
      answer: ({ company, user, fields, file }) =>
        forEach(fields.strBdbh.split(','), strBdbh =>
          addAttachment(company, user, { ...fields, strBdbh }, file, { wjdx: fields.strWjdx }),
        ),
    },
  }),
}
