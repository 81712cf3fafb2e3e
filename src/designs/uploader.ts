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

/**
 * The pictures of a form, shown by `PictureGrid`. They are sent when the form's record has been saved:
 *
 *   const pictures = usePictures()
 *   …
 *   if (await pictures.store({ strBdlb: '26', strBdbh: tpid, strTpmc: '跟进图片' })) page.back()
 *
 * When some can't be stored the user is told, and the next `store` sends only those.
 */
export function usePictures({ max = 8, host }: { max?: number; host?: string } = {}) {
  const page = usePage()
  const list = ref<PickedPicture[]>([])

  async function pick() {
    try {
      const files = await pickPictures(max - list.value.length)
      for (const file of files) list.value.push({ file, address: URL.createObjectURL(file), stored: false })
    } catch (error) {
      log('warn', 'No picture could be picked', error)
      page.say(`选择图片失败: ${error instanceof Error ? error.message : error}`, 2000)
    }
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
        const reply = await AddImageForAndroidFv(
          picture.file,
          owner,
          percent => {
            const place = list.value.filter(({ stored }) => stored).length + 1
            page.say(`第${place}张图上传进度${percent}%`)
          },
          host,
        )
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
