import { AddFileForAndroidFv_V1, AddFjVideoForAndroidFv, type UploadProgress } from '@/service/upload'
import { useMediaPicker, useVideoCompression } from './mediaPicker'
import { type UploadOptions, useUploads } from './uploader'

/**
 * Pictures and videos that the user picks for an object's files, at most four at a time. All are stored alike, as the
 * first one of the latest choice is.
 */
export function useFileUploads<Details extends object = object>(
  options: Pick<UploadOptions<Details>, 'max' | 'replaces' | 'details'>,
  /** Pictures have their theme for their type too, or no type. */
  { typed = true } = {},
) {
  const pick = useMediaPicker('image/*,video/*')
  const compress = useVideoCompression()
  let asVideos = false

  const uploads = useUploads({
    ...options,
    async choose(max) {
      const files = await pick(Math.min(max, 4))
      if (files[0]) asVideos = files[0].type.startsWith('video/')
      return files
    },
    prepare: file => (asVideos ? compress(file) : file),
    progress: (percent, place) => `第${place}${asVideos ? '个视频' : '张图'}上传进度${percent}%`,
  })

  return {
    uploads,
    /** For `uploads.store`. */
    send: (
      file: File,
      owner: { strBdlb: string; strBdbh: string },
      theme: string,
      progress: UploadProgress,
    ) =>
      asVideos
        ? AddFjVideoForAndroidFv(file, { ...owner, strSplx: theme }, progress)
        : AddFileForAndroidFv_V1(file, { ...owner, strTpmc: theme, strLx: typed ? theme : '' }, progress),
  }
}
