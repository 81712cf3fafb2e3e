import { useMediaPicker, useVideoCompression } from '@/designs/media/mediaPicker'
import { useUploads } from '@/designs/media/uploader'
import { usePage } from '@/framework/pages'
import { session } from '@/service/session'
import { uploadCall } from '@/service/upload'
import { ofTask } from './taskMedia'

const isVideo = ({ type }: File) => type.startsWith('video/')

interface Section {
  accept: Parameters<typeof useMediaPicker>[0]
  /** How many files can be picked at a time. */
  most: number
  /** Are the videos among these made smaller? */
  compresses(picked: File[]): boolean
  /** What is said meanwhile, and then. */
  compressing: string
  compressed: string
  /** What stores each file, by the first of all. */
  operation(first: File): string
}

/**
 * Files that several tasks have in common. They are made fit for sending as soon as they are picked, so that little is
 * left to wait for once the tasks have been handled.
 */
function useBatchFiles({ accept, most, compresses, operation, ...texts }: Section) {
  const page = usePage()
  const [firstTask = ''] = (page.query.strRwid ?? '').split(',')
  const pick = useMediaPicker(accept)
  const compress = useVideoCompression(texts.compressing)
  /** In bytes, before that. */
  const sizes = new WeakMap<File, number>()

  async function choose() {
    const picked = await pick(most)
    if (!picked.length || !compresses(picked)) return picked
    const files: File[] = []
    for (const file of picked) {
      const smaller = await compress(file)
      sizes.set(smaller, file.size)
      files.push(smaller)
    }
    page.say(texts.compressed)
    return files
  }

  const uploads = useUploads({
    max: Infinity,
    choose,
    progress: percent => `${storesVideos() ? '视频' : '文件图'}上传进度${percent}%`,
  })
  const used = (): string => operation(uploads.list.value[0]!.file)
  const storesVideos = () => used() === 'AddFjVideoForAndroidFv_V1'

  function fields(file: File): Record<string, string> {
    if (storesVideos()) return { strSplx: '任务图片', strDkh: '' }
    const size = sizes.get(file) ?? file.size
    return { strTpmc: '任务图片', strBz: '', strLx: '', strWjdx: String(Math.round(size / 1024)) }
  }

  return {
    uploads,

    /** `strBdbh` names the tasks. */
    store: (strBdbh: string) =>
      uploads.store(
        ({ file }, progress) => {
          const owner = { strYgbh: session.dlygbh, strBmbh: session.dlbmbh, strBdlb: '25', strBdbh }
          return uploadCall(used(), file, { ...owner, ...fields(file), strSfpl: '1' }, progress)
        },
        // What one of the tasks has, all have.
        () =>
          ofTask(used() === 'AddFileForAndroidFv_V3' ? 'GetZnrwTpxxByIdFv' : 'GetZnrwwjxxByIdFv', firstTask),
      ),
  }
}

export const useBatchPictures = () =>
  useBatchFiles({
    accept: 'image/*,video/*',
    most: 4,
    // What begins with a picture goes as it is.
    compresses: ([first]) => isVideo(first!),
    compressing: '快速压缩中,请稍等...',
    compressed: '压缩完毕',
    operation: first => (isVideo(first) ? 'AddFjVideoForAndroidFv_V1' : 'AddFileForAndroidFv_V3'),
  })

export const useBatchAttachments = () =>
  useBatchFiles({
    accept: '',
    most: 3,
    compresses: () => true,
    compressing: '附件快速压缩中,请稍等...',
    compressed: '附件压缩完毕',
    operation: () => 'AddFileForAndroidFv_V2',
  })
