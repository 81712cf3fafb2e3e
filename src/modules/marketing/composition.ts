import { onUnmounted, shallowReactive } from 'vue'
import type { Loading } from '@/designs/page/loading'
import { usePage } from '@/framework/pages'
import { canvasToFile, fetchPicture } from '@/phone/pictures'
import { log } from '@/utils/log'

/** Those that have arrived. */
type Pictures<Name extends string> = Partial<Record<Name, HTMLImageElement>>

interface Composing<Name extends string> {
  /** Address of the picture that fills the ground. Without it nothing is made. */
  background: string
  /** Addresses of further pictures; one that doesn't come is missing from the result. */
  pictures: Record<Name, string | Promise<string>>
  /** A record that is drawn too; it is loaded here. */
  record?: Loading<unknown>
  /** Draws on the background, in units of `width` and `height`. */
  draw(context: CanvasRenderingContext2D, pictures: Pictures<Name>): void
  width?: number
  height?: number
}

/** A picture in the making, as `Composition` shows it. */
export interface Composition {
  /** Everything that it can't do without has arrived. */
  readonly ready: boolean
  /** Why it can't be made. */
  readonly failure: string
  /** What was made, and the address under which it can be shown. */
  readonly result?: { file: File; address: string }
  make(): Promise<void>
  close(): void
}

/**
 * A picture to share, put together from other pictures and texts; it comes out the same on every phone:
 *
 *   const composition = useComposition({
 *     background: page.query.strTplj,
 *     pictures: { code: qrPicture() },
 *     draw(context, { code }) {
 *       if (code) context.drawImage(code, 600, 1184, 140, 140)
 *     },
 *   })
 *
 *   <Composition :composition>what the user sees of it beforehand</Composition>
 */
export function useComposition<Name extends string>({
  background,
  pictures,
  record,
  draw,
  width = 750,
  height = 1334,
}: Composing<Name>): Composition {
  const page = usePage()
  const composition = shallowReactive({
    ready: false,
    failure: '',
    result: undefined as Composition['result'],
    make,
    close,
  })
  let ground: HTMLImageElement | undefined
  const arrived: Pictures<Name> = {}

  async function load() {
    const names = Object.keys(pictures) as Name[]
    await Promise.all([
      record?.load({ quietly: true }),
      fetched(background).then(image => (ground = image)),
      ...names.map(async name => (arrived[name] = await fetched(pictures[name]))),
    ])
    composition.failure = record?.failure || (ground ? '' : '背景图片加载失败')
    composition.ready = !composition.failure
  }
  page.during('正在飞速加载中,请稍等', load())

  async function compose() {
    const canvas = document.createElement('canvas')
    canvas.width = Math.round(width * devicePixelRatio)
    canvas.height = Math.round(height * devicePixelRatio)
    try {
      const context = canvas.getContext('2d')!
      context.scale(canvas.width / width, canvas.height / height)
      context.drawImage(ground!, 0, 0, width, height)
      draw(context, arrived)
      return await canvasToFile(canvas, { name: 'picture.png' })
    } finally {
      // An iPhone keeps a canvas in memory for long after its last use, but not an empty one.
      canvas.width = 0
    }
  }

  async function make() {
    try {
      const file = await page.during('海报生成中...', compose())
      composition.result = { file, address: URL.createObjectURL(file) }
    } catch (error) {
      log('error', 'The picture could not be made', error)
      page.say('生成失败，请重试', 1500, '')
    }
  }

  function close() {
    if (composition.result) URL.revokeObjectURL(composition.result.address)
    composition.result = undefined
  }
  onUnmounted(close)

  return composition
}

/** Nothing for a picture that isn't there. */
async function fetched(address: string | Promise<string>) {
  try {
    const known = await address
    return known ? await fetchPicture(known) : undefined
  } catch (error) {
    log('warn', 'A picture to be drawn did not come', error)
  }
}
