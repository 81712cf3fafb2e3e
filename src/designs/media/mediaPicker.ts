import { chooseName } from '@/designs/parts/chooseName'
import { usePage } from '@/framework/pages'
import { globalData } from '@/globalData'
import { chooseFiles, mustBeTapped } from '@/phone/fileInput'
import { platform } from '@/phone/platform'
import { log } from '@/utils/log'

const isVideo = ({ type }: File) => type.startsWith('video/')

const cameras: Record<string, string> = { 拍照: 'image/*', 拍摄视频: 'video/*' }

/**
 * Lets the user choose videos ("video/*"), pictures and videos ("image/*,video/*") or any files (""), in the size that
 * they have. When a choice begins with a video, what is larger than the service takes is left out.
 */
export function useMediaPicker(accept: 'video/*' | 'image/*,video/*' | '') {
  const page = usePage()

  async function choose(several: boolean) {
    // The chooser of the Android app offers no camera.
    const mustAsk = accept && (platform === 'android' || mustBeTapped())
    if (!mustAsk) return chooseFiles({ accept, several })
    const taken = Object.keys(cameras).filter(name => accept.includes(cameras[name]!))
    const source = await chooseName('选择文件', [...taken, '从相册选择'])
    if (!source) return []
    const camera = cameras[source]
    return chooseFiles({ accept: camera ?? accept, several: several && !camera, camera: !!camera })
  }

  return async (max = 1) => {
    const files = (await choose(max > 1)).slice(0, max)
    // Pictures with videos among them come as they are.
    const limited = !accept || files.slice(0, 1).some(isVideo)
    const fits = (file: File) =>
      !limited || !isVideo(file) || Number((file.size / 1024 / 1024).toFixed(1)) <= 400
    if (!files.every(fits)) page.say('视频过大,请重新上传')
    return files.filter(fits)
  }
}

/** How far a video is compressed: an iPhone's by its size, others like one of medium quality. */
function compressionOf({ size }: File) {
  const mb = size / 1024 / 1024
  if (!globalData.isIphoneX) return { bits: 1_200_000, fit: 1280 }
  if (mb > 50) return { bits: 800_000, scale: 0.7 }
  if (mb > 20) return { bits: 1_000_000, scale: 0.8 }
  return { bits: 1_500_000 }
}

/** Makes videos small enough to be sent; a step of `useUploads`. One that the phone can't compress is sent as it is. */
export function useVideoCompression(text = '快速压缩中,请稍等') {
  const page = usePage()
  return async (file: File) => {
    if (!isVideo(file)) return file
    const compress = async () => {
      const { compressVideo } = await import('@/phone/videos')
      return compressVideo(file, compressionOf(file), percent => page.say(`${text} ${percent}%`))
    }
    try {
      // Also while the code is on its way: a form sent meanwhile would leave the video out.
      const smaller = await page.during(text, compress())
      return smaller.size < file.size ? smaller : file
    } catch (error) {
      log('warn', 'A video could not be compressed', error)
      page.say('视频优化失败，使用原始文件上传', 2000)
      return file
    }
  }
}
