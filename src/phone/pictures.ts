import { chooseFiles } from './fileInput'
import { getFile } from './http'
import { native } from './platform'

/** What is picked is made fit for sending, as the phone's own camera app does when it shares a picture. */
const fit = 1920
const quality = 0.8
/** Smaller files are fit as they are. */
const smallFile = 300 * 1024

interface PictureChoice {
  /** Photographed contracts must stay readable: they are not made smaller. */
  asTaken?: boolean
  /** Takes a new one instead of offering the album; a phone takes one at a time. */
  camera?: boolean
  /** Can show that large ones take their time, and keep a form from being sent without them. */
  during?: (shrinking: Promise<File[]>) => Promise<File[]>
}

/**
 * Lets the user pick pictures from the album or take one with the camera, at most `max`, in a size fit for sending.
 * Gives an empty list when the user closes the choice, and fails with a "NotAllowedError" when the phone denies the
 * camera or the album. Show a picked file with `URL.createObjectURL(file)`.
 */
export async function pickPictures(
  max = 1,
  { asTaken = false, camera = false, during = shrinking => shrinking }: PictureChoice = {},
) {
  // The phone shrinks them itself, outside the small memory of a web view.
  if (native) return (await pickOnPhone(max, asTaken, camera, during)).slice(0, max)
  const files = (await chooseFiles({ accept: 'image/*', several: max > 1 && !camera, camera }))
    .filter(({ type }) => type.startsWith('image/'))
    .slice(0, max)
  return asTaken ? files : during(shrink(files))
}

async function shrink(files: File[]) {
  const small: File[] = []
  // One after another: a cheap phone has no room for several large ones.
  for (const file of files)
    small.push(file.size < smallFile ? file : await redraw(file, { fit, quality }).catch(() => file))
  return small
}

async function askForSource() {
  const { ActionSheet, ActionSheetButtonStyle } = await import('@capacitor/action-sheet')
  const { index } = await ActionSheet.showActions({
    options: [
      { title: '拍照' },
      { title: '从相册选择' },
      { title: '取消', style: ActionSheetButtonStyle.Cancel },
    ],
  })
  return index
}

async function pickOnPhone(
  max: number,
  asTaken: boolean,
  camera: boolean,
  during: NonNullable<PictureChoice['during']>,
) {
  const [index, { Camera, CameraResultType, CameraSource }] = await Promise.all([
    camera ? 0 : askForSource(),
    import('@capacitor/camera'),
  ])
  const size = asTaken ? { quality: 100 } : { width: fit, height: fit, quality: 100 * quality }
  async function take() {
    const { webPath, format } = await Camera.getPhoto({
      ...size,
      source: CameraSource.Camera,
      resultType: CameraResultType.Uri,
    })
    return [await fileAt(webPath!, format)]
  }
  async function choose() {
    const { photos } = await Camera.pickImages({ ...size, limit: max })
    return Promise.all(photos.map(({ webPath, format }) => fileAt(webPath, format)))
  }
  try {
    // The page is back on the screen some time before its pictures are.
    if (index === 0) return await during(take())
    if (index === 1) return await during(choose())
  } catch (error) {
    const text = String(error)
    if (/denied|permission/i.test(text)) throw new DOMException(text, 'NotAllowedError')
    // Closing the camera or the album arrives as an error.
    if (!/cancel/i.test(text)) throw error
  }
  return []
}

async function fileAt(address: string, format: string) {
  const type = `image/${format === 'jpg' ? 'jpeg' : format}`
  const content = await (await fetch(address)).blob()
  return new File([content], `${Date.now()}-${address.split('/').at(-1)}`, { type })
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
  const name = file.name.replace(/(\.\w+)?$/, '.jpg')
  const drawn = await canvasToFile(canvas, { name, type: 'image/jpeg', quality })
  // An iPhone keeps a canvas in memory for long after its last use, but not an empty one.
  canvas.width = 0
  return drawn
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

/**
 * A picture of any host, ready to be drawn. One that an `<img>` loads from another host would lock the canvas; browsers
 * need that host's permission for this. Fails when there is no such picture.
 */
export async function fetchPicture(address: string) {
  const file = await getFile(address).catch(error => {
    // Some hosts give that permission only when asked, so it is missing from what an `<img>` has left in the cache.
    if (error instanceof TypeError) return getFile(address, 'reload')
    throw error
  })
  return load(file)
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
