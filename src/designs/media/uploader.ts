import { onUnmounted, type Ref, ref } from 'vue'
import { chooseName } from '@/designs/parts/chooseName'
import { usePage } from '@/framework/pages'
import { mustBeTapped } from '@/phone/fileInput'
import { pickPictures } from '@/phone/pictures'
import { native } from '@/phone/platform'
import { endsLook, noReply, outcomeText, type Reply } from '@/service/call'
import { rememberUser } from '@/service/session'
import type { UploadProgress } from '@/service/upload'
import { log } from '@/utils/log'
import { arrivedFiles, pathsIn } from './arrivedFiles'

/** A file that the user picked on the phone. */
export interface Upload {
  file: File
  /** Shows the file while the page is open. */
  address: string
  /** The service has it: it is never sent again. */
  stored: boolean
  /** Why it could not be stored. */
  failure: string
}

/** Lets the user pick pictures, at most so many, or take them with the `camera`; says why when that fails. */
export function usePicturePicker({ asTaken = false, camera = false } = {}) {
  const page = usePage()
  return async (max?: number): Promise<File[]> => {
    const source = !native && mustBeTapped() ? await chooseName('选择文件', ['拍照', '从相册选择']) : ''
    if (source === undefined) return []
    return pickPictures(max, {
      asTaken,
      camera: camera || source === '拍照',
      during: shrinking => page.during('图片处理中...', shrinking),
    }).catch(error => {
      log('warn', 'No picture could be picked', error)
      const denied = error instanceof DOMException && error.name === 'NotAllowedError'
      page.say(`选择图片失败: ${denied ? '请在手机设置中允许使用相机和相册' : '请重试'}`, 2000)
      return []
    })
  }
}

export interface UploadOptions<Details> {
  /** How many files may wait at a time. */
  max?: number
  /** Lets the user choose up to so many; pictures, unless the page says otherwise. */
  choose?: (max: number) => Promise<File[]>
  /** A new choice takes the place of the former one. */
  replaces?: boolean
  /** The files belong to a record that is added with them: nobody need ask what it had before. */
  newOwner?: boolean
  /** What the page keeps of each file beside it, as it is when the file is picked: a theme, or fields to fill in. */
  details?: () => Details
  /** Makes a file fit for sending, one after another and each only once. */
  prepare?: (file: File) => File | Promise<File>
  /** What the user reads while a file is on its way: it is number `place` of its batch, and `stored` have arrived. */
  progress?: (percent: number, place: number, stored: number) => string
}

/**
 * The files of a page that wait to be sent. A form sends them when its record has been saved:
 *
 *   const pictures = useUploads({ newOwner: true })
 *   …
 *   const owner = { strBdlb: '28', strBdbh: strDkid, strTpmc: '带看图片' }
 *   const complete = await pictures.store(
 *     ({ file }, progress) => AddImageForAndroidFv(file, owner, progress),
 *     () => GetDkxxByIdFv(strDkid, strBdlb),
 *   )
 *   if (complete) page.back()
 *
 * When some can't be stored the user is told, and the next `store` sends only those. One without an answer may have
 * arrived all the same: the reply about its owner tells, if it names one that the owner didn't have before.
 */
export function useUploads<Details extends object = object>({
  max = 8,
  choose = usePicturePicker(),
  replaces = false,
  newOwner = false,
  details,
  prepare = file => file,
  progress = (percent, _, stored) => `第${stored + 1}张图上传进度${percent}%`,
}: UploadOptions<Details> = {}) {
  type One = Upload & Details
  const page = usePage()
  const list = ref([]) as Ref<One[]>
  const prepared = new WeakSet<File>()
  /** Files that may have arrived although no answer came. */
  const unanswered = new WeakSet<File>()
  /** The paths of what the owner had, where that is known, and the files that have reached it since, or may have. */
  let before: string[] | undefined = newOwner ? [] : undefined
  let sentSince: File[] = []
  const isSameUser = rememberUser()
  const sending = ref(false)
  /** How many more can be picked. */
  const room = () => max - list.value.filter(({ stored }) => stored || !replaces).length

  async function pick() {
    const files = await choose(room())
    if (files.length && replaces) list.value.filter(({ stored }) => !stored).forEach(remove)
    // Two quick taps open two choices.
    for (const file of files.slice(0, room()))
      list.value.push({
        ...(details?.() as Details),
        file,
        address: URL.createObjectURL(file),
        stored: false,
        failure: '',
      })
  }

  function remove(one: Upload) {
    URL.revokeObjectURL(one.address)
    list.value = list.value.filter(other => other !== one)
  }

  /** What is picked from now on belongs to another record. */
  function clear() {
    list.value.forEach(remove)
    before = newOwner ? [] : undefined
    sentSince = []
  }
  /** For pages that show what is stored in another place. */
  const clearStored = () => list.value.filter(({ stored }) => stored).forEach(remove)

  function note(one: One, reply: Reply) {
    one.stored = reply.code === '1000'
    one.failure = one.stored ? '' : failureText(one, reply)
    if (one.stored || reply.code === noReply) sentSince.push(one.file)
    if (reply.code === noReply) unanswered.add(one.file)
    else unanswered.delete(one.file)
  }

  /** Finds what has arrived without an answer, and notes what the owner has now. False when nobody knows what has arrived. */
  async function findArrived(askOwner: () => Promise<Reply>) {
    const missing = list.value.filter(({ stored }) => !stored)
    // Any copy may be an older one where nobody knows what the owner had: a double picture is the lesser harm.
    const lost = before ? missing.filter(({ file }) => unanswered.has(file)) : []
    if (!(newOwner ? lost : missing).length) return true
    const reply = await askOwner()
    const paths = pathsIn(reply.value)
    if (lost.length) {
      if (!endsLook(reply)) {
        page.say(outcomeText(reply))
        return false
      }
      const found = await arrivedFiles(
        sentSince.filter(({ size }) => lost.some(({ file }) => file.size === size)),
        paths.filter(path => !before!.includes(path)),
      )
      for (const one of lost) if (found.has(one.file)) note(one, { code: '1000', message: '' })
    }
    before = ['1000', '0001'].includes(reply.code) ? paths : undefined
    sentSince = []
    return true
  }

  /** Sends what isn't stored yet, all at once. True when the service has every file. */
  async function store(
    send: (one: One, progress: UploadProgress) => Promise<Reply>,
    askOwner: () => Promise<Reply>,
  ) {
    sending.value = true
    try {
      return (await findArrived(askOwner)) && (await sendMissing(send))
    } finally {
      sending.value = false
    }
  }

  async function sendMissing(send: (one: One, progress: UploadProgress) => Promise<Reply>) {
    const missing = list.value.filter(({ stored }) => !stored)
    let ready: Promise<void> = Promise.resolve()
    const sent = await Promise.all(
      missing.map(async (one, index) => {
        await (ready = ready.then(async () => {
          if (!prepared.has(one.file)) one.file = await prepare(one.file)
          prepared.add(one.file)
        }))
        // A video takes minutes to be made smaller. By then the next user may belong to another company.
        if (!isSameUser()) return Object.assign(one, { failure: '登录信息已失效,请重新登录' })
        const reply = await send(one, percent =>
          page.say(progress(percent, index + 1, list.value.filter(({ stored }) => stored).length)),
        )
        note(one, reply)
        return one
      }),
    )
    const failed = sent.find(({ stored }) => !stored)
    if (failed) page.say(failed.failure)
    return !failed
  }

  // Sending goes on when the page is left, and tells the page what it has stored.
  onUnmounted(() => list.value.forEach(({ address }) => URL.revokeObjectURL(address)))
  return { list, room, sending, pick, remove, clear, clearStored, store }
}

export type Uploads = Pick<ReturnType<typeof useUploads>, 'list' | 'room' | 'pick' | 'remove'>

const failureText = ({ file }: Upload, reply: Reply) =>
  reply.code === '1001' && file.type.startsWith('image/') ? '该用户没有上传图片权限' : outcomeText(reply)
