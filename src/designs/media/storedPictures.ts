import { usePage } from '@/framework/pages'
import { hostedFile } from '@/service/addresses'
import { fileHostCall, listOf, outcomeOf, type Outcomes, type Reply } from '@/service/call'
import { loginFields } from '@/service/session'

/** The addresses of a stored picture: a small one for lists, and the full one. */
export interface StoredPicture {
  small: string
  full: string
  /** It stands for its object. */
  isCover?: boolean
}

/** Reads the path of a picture, which may name either of them. */
export function storedPicture(path: string | undefined, address = hostedFile): StoredPicture {
  const small = path?.includes('/small/') ? path : path?.replace('/pics/', '/pics/small/')
  return { small: address(small), full: address(small?.replace('/pics/small/', '/pics/')) }
}

/** Those that a row lists. */
export const storedPictures = <Row extends { tplj?: string }>(
  rows: Row[] | undefined,
  address = hostedFile,
): (Row & StoredPicture)[] =>
  listOf(rows)
    .filter(({ tplj }) => tplj)
    .map(row => ({ ...row, ...storedPicture(row.tplj, address) }))

const kinds = { picture: 0, file: 1, floorPlan: 2, video: 4 }

const deletion = (operation: string) => (kind: keyof typeof kinds, strId: string) =>
  fileHostCall(operation, { ...loginFields(), strLx: kinds[kind], strId, strMacdz: '', strZjmc: '' })

/** Deletes a stored picture, file, floor plan or video of a record or customer. "0002": there is none. */
export const DeleteWjxxFv = deletion('DeleteWjxxFv')

/** The same for pictures and files of viewings, visits and process steps. */
export const DeleteTpWjxxFv = deletion('DeleteTpWjxxFv')

/** Asks whether a stored picture shall go, lets it go and says how that ended. True when it has gone. */
export function usePictureDeletion(ms = 500, { noun = '图片', done = '图片删除成功!', doneMs = ms } = {}) {
  const outcomes: Outcomes = { '1000': [done, doneMs], '0002': '记录不存在，无法删除!', other: '删除失败!' }
  const page = usePage()
  return async (request: () => Promise<Reply>) => {
    if (!(await page.ask(`是否删除此${noun}?`))) return false
    const reply = await page.during('加载中...', request())
    const [text, own = ms] = outcomeOf(reply, outcomes)
    page.say(text, own)
    return reply.code === '1000'
  }
}
