import { chooseFiles } from './fileInput'
import { native } from './platform'

/** Pictures that are handed on are at most this large; as the phone's own camera app does when it shares them. */
const compressed = { fit: 1920, quality: 0.8 }
/** Smaller files are handed on as they are. */
const smallFile = 300 * 1024

/**
 * Lets the user pick pictures from the album or take one with the camera, at most `max`, in a size fit for sending.
 * Gives an empty list when the user closes the choice. Show a picked file with `URL.createObjectURL(file)`.
 */
export async function pickPictures(max = 1) {
  const picked = native ? await pickOnPhone(max) : await chooseFiles({ accept: 'image/*', several: max > 1 })
  return Promise.all(
    picked
      .filter(file => file.type.startsWith('image/'))
      .slice(0, max)
      .map(file => (file.size < smallFile ? file : redraw(file, compressed).catch(() => file))),
  )
}

async function pickOnPhone(max: number) {
  const [{ ActionSheet, ActionSheetButtonStyle }, { Camera, CameraResultType, CameraSource }] =
    await Promise.all([import('@capacitor/action-sheet'), import('@capacitor/camera')])
  const { index } = await ActionSheet.showActions({
    options: [
      { title: '拍照' },
      { title: '从相册选择' },
      { title: '取消', style: ActionSheetButtonStyle.Cancel },
    ],
  })
  try {
    if (index === 0) {
      const photo = await Camera.getPhoto({ source: CameraSource.Camera, resultType: CameraResultType.Uri })
      return [await fileAt(photo.webPath!, photo.format)]
    }
    if (index === 1) {
      const { photos } = await Camera.pickImages({ limit: max })
      return await Promise.all(photos.map(({ webPath, format }) => fileAt(webPath, format)))
    }
  } catch (error) {
    // Closing the camera or the album arrives as an error, like a refused permission, which the phone itself explains.
    if (!/cancel|denied|permission/i.test(String(error))) throw error
  }
  return []
}

async function fileAt(address: string, format: string) {
  const type = `image/${format === 'jpg' ? 'jpeg' : format}`
  const content = await (await fetch(address)).blob()
  return new File([content], `${Date.now()}-${address.split('/').at(-1)}`, { type })
}

/** Width and height in pixels, as the picture is shown, and the file's size in bytes. */
export async function pictureInfo(file: Blob) {
  const { naturalWidth, naturalHeight } = await load(file)
  return { width: naturalWidth, height: naturalHeight, size: file.size }
}

/**
 * The picture drawn anew as a JPEG, no wider and no higher than `fit`, if given.
 * Fails when the file is no picture that the phone can read.
 */
export async function redraw(file: File, { fit = Infinity, quality }: { fit?: number; quality: number }) {
  const image = await load(file)
  const { naturalWidth: width, naturalHeight: height } = image
  const scale = Math.min(1, fit / width, fit / height)
  const canvas = document.createElement('canvas')
  canvas.width = Math.round(width * scale)
  canvas.height = Math.round(height * scale)
  const context = canvas.getContext('2d')
  if (!context) throw new Error('The phone offers no canvas')
  // A JPEG has no transparent parts; they would turn black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvasToFile(canvas, { name: file.name.replace(/(\.\w+)?$/, '.jpg'), type: 'image/jpeg', quality })
}

interface Export {
  name: string
  type?: 'image/png' | 'image/jpeg'
  /** 0 to 1, for JPEG. */
  quality?: number
}

/** What was drawn on a canvas, as a picture file. */
export function canvasToFile(
  canvas: HTMLCanvasElement,
  { name, type = 'image/png', quality }: Export,
): Promise<File> {
  return new Promise((resolve, reject) =>
    canvas.toBlob(
      content =>
        content
          ? resolve(new File([content], name, { type }))
          : reject(new Error('The canvas gave no picture')),
      type,
      quality,
    ),
  )
}

async function load(file: Blob) {
  const image = new Image()
  image.src = URL.createObjectURL(file)
  try {
    await image.decode()
    return image
  } finally {
    URL.revokeObjectURL(image.src)
  }
}
