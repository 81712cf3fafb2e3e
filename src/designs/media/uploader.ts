import { onUnmounted, ref } from 'vue'
import { usePage } from '@/framework/pages'
import { pickPictures } from '@/phone/pictures'
import { outcomeText, type Reply } from '@/service/call'
import { AddImageForAndroidFv, type PictureOwner } from '@/service/upload'
import { log } from '@/utils/log'

export interface PickedPicture {
  file: File
  /** Shows the picture while the page is open. */
  address: string
  /** The service has it: it is never sent again. */
  stored: boolean
}

/** Lets the user pick pictures, at most so many, and says why when that fails. */
export function usePicturePicker() {
  const page = usePage()
  return (max?: number): Promise<File[]> =>
    pickPictures(max, shrinking => page.during('图片处理中...', shrinking)).catch(error => {
      log('warn', 'No picture could be picked', error)
      const denied = error instanceof DOMException && error.name === 'NotAllowedError'
      page.say(denied ? '请在手机设置中允许使用相机和相册' : '图片选择失败，请重试', 2000)
      return []
    })
}

/**
 * The pictures of a form, shown by `PictureGrid`. They are sent when the form's record has been saved:
 *
 *   const pictures = usePictures()
 *   …
 *   if (await pictures.store({ strBdlb: '26', strBdbh: tpid, strTpmc: '跟进图片' })) page.back()
 *
 * When some can't be stored the user is told, and the next `store` sends only those. `send` is the operation that
 * stores one of them.
 */
export function usePictures({ max = 8, send = AddImageForAndroidFv } = {}) {
  const page = usePage()
  const choose = usePicturePicker()
  const list = ref<PickedPicture[]>([])

  async function pick() {
    const files = await choose(max - list.value.length)
    // Two quick taps open two choices.
    for (const file of files.slice(0, max - list.value.length))
      list.value.push({ file, address: URL.createObjectURL(file), stored: false })
  }

  function remove(picture: PickedPicture) {
    URL.revokeObjectURL(picture.address)
    list.value = list.value.filter(other => other !== picture)
  }

  /** Sends what isn't stored yet, all at once. True when the service has every picture. */
  async function store(owner: PictureOwner) {
    const missing = list.value.filter(({ stored }) => !stored)
    const replies = await Promise.all(
      missing.map(async picture => {
        const reply = await send(picture.file, owner, percent => {
          const place = list.value.filter(({ stored }) => stored).length + 1
          page.say(`第${place}张图上传进度${percent}%`)
        })
        picture.stored = reply.code === '1000'
        return reply
      }),
    )
    const failure = replies.find(({ code }) => code !== '1000')
    if (failure) page.say(failureText(failure))
    return !failure
  }

  onUnmounted(() => list.value.forEach(({ address }) => URL.revokeObjectURL(address)))
  return { list, max, pick, remove, store }
}

export type Pictures = ReturnType<typeof usePictures>

const failureText = (reply: Reply) => (reply.code === '1001' ? '该用户没有上传图片权限' : outcomeText(reply))
