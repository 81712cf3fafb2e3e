import { previewPictures } from '@/framework/gallery'
import { openLayer } from '@/framework/layer'
import { usePage } from '@/framework/pages'
import { hostedFile } from '@/service/addresses'
import { getFileExtension } from '@/utils/util'
import { useAudioPlayer } from './audioPlayer'
import { useFiles } from './files'
import type { Upload } from './uploader'
import VideoLayer from './VideoLayer.vue'

type AttachmentKind = 'picture' | 'video' | 'audio' | 'other'

const kinds: [AttachmentKind, RegExp][] = [
  ['picture', /^(jpg|jpeg|png|gif|bmp|webp|svg)$/],
  ['video', /^(avi|mov|mp4|wmv|flv|rmvb|3gp)$/],
  ['audio', /^(wav|mp3|ogg|flac|m4a|aac|wma)$/],
]

/** A file as tiles show it and as it is opened. */
export interface Attachment {
  kind: AttachmentKind
  address: string
  extension: string
  /** What a video shows before it plays, and whether it plays lying on its side. */
  cover?: string
  turned?: boolean
}

/** A stored file. Its kind follows from its extension as it is written: one in capitals is opened by other programs. */
export function storedAttachment(path = '', addressOf = hostedFile): Attachment {
  const extension = path && getFileExtension(path)
  const [kind = 'other'] = kinds.find(([, extensions]) => extensions.test(extension)) ?? []
  return { kind, extension, address: addressOf(path) }
}

/** A picked file. */
export function pickedAttachment({ file, address }: Upload): Attachment {
  const [type] = file.type.split('/')
  const kind = type === 'image' ? 'picture' : type === 'video' || type === 'audio' ? type : 'other'
  return { kind, address, extension: getFileExtension(file.name) }
}

/** The cover of a stored video; the service makes it in the size of lists, some time after the upload. */
export const videoCover = (path = '') => (path.includes('/small') ? hostedFile(path) : '')

/** A video of a record: its path, width, height and cover, and 0 in `blz3` unless it was taken upright. */
export interface RecordVideo {
  splj?: string
  blz1?: string
  blz2?: string
  blz3?: string
  blz4?: string
}

export const recordVideo = ({ splj, blz1, blz2, blz3, blz4 }: RecordVideo): Attachment => ({
  ...storedAttachment(splj),
  kind: 'video',
  cover: videoCover(blz4),
  turned: Number(blz3) === 0 && Number(blz2) < Number(blz1),
})

/** Plays a video over the page, lying on its side if `turned`. True when the phone can't play it. */
const playVideo = (address: string, turned = false) => openLayer<boolean>(VideoLayer, { address, turned })

/** Opens files by their kind: pictures large, videos over the page, sounds where they stand, others in the phone's viewer. */
export function useAttachments({
  videoFailure = '视频播放失败',
  tellsOfSounds = false,
}: {
  videoFailure?: string
  /** The page says that a sound begins, pauses and ends, and leaves none playing when it is hidden. */
  tellsOfSounds?: boolean
} = {}) {
  const page = usePage()
  const files = useFiles()
  const say = (text: string) => tellsOfSounds && page.say(text, 1500, '')
  const sounds = useAudioPlayer({ ended: () => say('播放完成') })
  if (tellsOfSounds) page.onHide(sounds.pause)

  // The service has its sounds in a folder of their own.
  const soundOf = ({ address }: Attachment) => address.replace('/uploads/', '/uploadfv/')

  return {
    isPlaying: (one: Attachment) => one.kind === 'audio' && sounds.playing === soundOf(one),

    /** A picture can be seen with others, `among` which it stands. */
    async open(one: Attachment, among: readonly Attachment[] = [one]) {
      if (one.kind === 'picture') {
        const pictures = among.filter(({ kind }) => kind === 'picture')
        return previewPictures(
          pictures.map(({ address }) => address.replace('/pics/small', '/pics')),
          pictures.indexOf(one),
        )
      }
      if (one.kind === 'other') return files.open(one.address)
      if (one.kind === 'video') {
        sounds.pause()
        if (await playVideo(one.address, one.turned)) page.say(videoFailure)
      } else if (sounds.playing === soundOf(one)) {
        sounds.pause()
        say('暂停')
      } else {
        sounds.play(soundOf(one))
        say('播放')
      }
    },
  }
}
export type Attachments = ReturnType<typeof useAttachments>
