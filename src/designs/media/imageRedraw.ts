import { usePage } from '@/framework/pages'
import { redraw } from '@/phone/pictures'
import { log } from '@/utils/log'

/**
 * Makes picked pictures small enough to be sent: under 100 KB they stay as they are, others are drawn anew with less
 * detail while the page says so. A picture that the phone can't draw is given back untouched.
 */
export function useImageRedraw() {
  const page = usePage()
  let read: Promise<unknown> | undefined
  return (file: File) => {
    if (file.size / 1024 < 100) return file
    const drawn = redraw(file, { quality: 0.5 }).catch(error => {
      log('warn', 'A picture could not be drawn anew', error)
      return file
    })
    // Long enough to be read, once: the pictures of one post come one after another.
    read ??= new Promise(resolve => setTimeout(resolve, 2000))
    return page.during(
      '压缩中...',
      read.then(() => drawn),
    )
  }
}
