/*
 * Turns a card into a list of shapes with fixed positions and paints such a list on a canvas.
 * `shapesOf` picks the layout by the template's number, and the layout places its texts with
 * `write`, `centre` and `wrap`, measuring them where a position or a line break depends on their
 * width. The shapes are plain data, so they can be examined or shown without being painted, but
 * computing them already needs a canvas context for measuring. `drawShapes` paints them in the
 * order of the list, so a later shape covers an earlier one; the background isn't among them.
 */
import type { Card, CardPicture, CardTexts } from './cards'

/** What stands on a card of 750 × 1334, in the order in which it is drawn. */
export type Shape = TextShape | PictureShape | RuleShape

interface TextShape {
  text: string
  /** The left end of its baseline, or the middle where it is `centred`. */
  x: number
  y: number
  size: number
  colour: string
  centred?: boolean
}

type Point = [x: number, y: number]

interface PictureShape {
  picture: CardPicture
  /**
   * The top left corner, unlike the baseline of a text.
   */
  x: number
  y: number
  width: number
  height: number
  /** What is seen of it: a disc, or what lies between four corners. */
  within?: 'disc' | Point[]
}

interface RuleShape {
  from: Point
  to: Point
  colour: string
}

/**
 * Measuring and drawing have to use the same family, or the computed line breaks and positions
 * wouldn't match what is painted.
 */
export const font = 'Arial, sans-serif'

/**
 * Created at the first measurement and then shared; `widthOf` sets the font each time, so no size
 * is carried over from an earlier call.
 */
let ruler: CanvasRenderingContext2D | undefined
function widthOf(text: string, size: number) {
  ruler ??= document.createElement('canvas').getContext('2d')!
  ruler.font = `${size}px ${font}`
  return ruler.measureText(text).width
}

const write = (text: string, x: number, y: number, size: number, colour: string): TextShape => ({
  text,
  x,
  y,
  size,
  colour,
})

const centre = (text: string, y: number, size: number, colour: string): TextShape => ({
  ...write(text, 375, y, size, colour),
  centred: true,
})

/** Where the first character stands that goes beyond this width; -1 when all fit. */
function overrun(characters: string[], width: number, size: number) {
  let sum = 0
  // The text is measured as a whole first, since kerning can make it narrower than its characters
  // added up. Only a text that is too wide is added up one by one.
  return widthOf(characters.join(''), size) <= width
    ? -1
    : characters.findIndex(character => (sum += widthOf(character, size)) > width)
}

/** A text that doesn't fit into this width ends in "...". */
export function shortened(text: string, width: number, size: number) {
  // Split by code points, so that an emoji made of two UTF-16 units isn't cut in half.
  const characters = [...text]
  const end = overrun(characters, width, size)
  // One character that would still fit is dropped in favour of the dots. With 33 characters of 28
  // in a width of 500, the 18th goes beyond it, `end` is 17, and 16 characters remain.
  return end < 0 ? text : `${characters.slice(0, end - 1).join('')}...`
}

/** Lines of at most this width, the first one 30 below `top`; the last one is shortened. */
function wrap(
  text: string,
  { width, most = 1 }: { width: number; most?: number },
  x: number,
  top: number,
  size: number,
  colour: string,
) {
  const lines: string[] = []
  const rest = [...text]
  // Fills all lines but the last permitted one; `splice` takes each line off the front of `rest`.
  // With `most` at 1 the loop doesn't run, and the whole text goes to `shortened`.
  while (lines.length < most - 1) {
    const end = overrun(rest, width, size)
    if (end < 0) break
    lines.push(rest.splice(0, end).join(''))
  }
  // An empty text yields no line at all.
  if (rest.length) lines.push(shortened(rest.join(''), width, size))
  // Lines are 30 apart whatever the size, so a `top` of 870 puts the first baseline at 900.
  return lines.map((line, i) => write(line, x, top + 30 * (i + 1), size, colour))
}

function company(name: string, top: number, colour: string) {
  // The room is reckoned at size 38 while the name is written at 46, and 0.45 of it goes to the
  // left. A name 380 wide leaves 320 and starts at 144; a negative room gives 0.
  const room = 700 - widthOf(name, 38)
  return wrap(name, { width: 700 }, Math.max(0, 0.45 * room), top, 46, colour)
}

const square = (picture: CardPicture, x: number, y: number, side = 140): PictureShape => ({
  picture,
  x,
  y,
  width: side,
  height: side,
})

const head = (x: number, y: number): PictureShape => ({ ...square('tx', x, y, 240), within: 'disc' })

const rule = (from: Point, to: Point, colour: string): RuleShape => ({ from, to, colour })

const white = '#fff'
const black = '#000'
const brown = '#7B2504'

interface Style {
  /**
   * Used by templates 1 and 3; the others have their punctuation written out.
   */
  colon: string
  /** Lines of the main business. */
  most: number
}

/** Templates 7 and 8: white on a dark ground, under a photo that is cut aslant. */
const underPhoto =
  (ruleTop: number, ruleEnd: number, labelX: number, photo: PictureShape) =>
  ({ xm, zw, sjhm, dzyj, dz, zyyw }: CardTexts, { most }: Style): Shape[] => [
    write(xm, 25, 808, 34, white),
    rule([widthOf(xm, 34) + 40, ruleTop], [widthOf(xm, 34) + 40, ruleEnd], white),
    write(zw, widthOf(xm, 34) + 60, 808, 25, white),
    write(`手机：${sjhm}`, 25, 880, 25, white),
    write(`邮件：${dzyj}`, 25, 930, 25, white),
    ...wrap(`地址：${dz}`, { width: 700 }, 25, 940, 25, white),
    ...wrap(`主营业务：${zyyw}`, { width: 500, most }, 25, 1100, 22, white),
    square('wxewm', 535, 1100),
    write('扫码关注', labelX, 1285, 22, white),
    photo,
  ]

/** The layouts by the number of their template, whose background lies below them. */
const layouts: Record<string, (texts: CardTexts, style: Style) => Shape[]> = {
  1({ xm, zw, sjhm, dzyj, gsmc, dz }, { colon }) {
    // Name, rule and position stand in the middle together.
    const position = widthOf(xm, 38) + 40
    // `position` is how far the position starts behind the name, with the rule 20 before it. If
    // the name is 76 wide and the position 56, `position` is 116 and `left` is 289; the group ends
    // at 461, which leaves 289 on the right as well.
    const left = (750 - position - widthOf(zw, 28)) / 2
    return [
      square('gslogo', 305, 55),
      ...company(gsmc, 260, white),
      head(255, 380),
      rule([left + position - 20, 680], [left + position - 20, 710], black),
      write(xm, left, 708, 38, black),
      write(zw, left + position, 708, 28, black),
      write(`手机${colon}${sjhm}`, 125, 800, 28, black),
      write(`邮件${colon}${dzyj}`, 125, 850, 28, black),
      ...wrap(`地址${colon}${dz}`, { width: 500 }, 125, 870, 28, black),
      square('wxewm', 305, 1035),
      write('扫码关注', 300, 1220, 22, black),
    ]
  },

  // Labels and values have lines of their own here. The main business starts at 200, to the right
  // of the code, which reaches from 25 to 165.
  2: ({ xm, zw, sjhm, dzyj, dz, zyyw }, { most }) => [
    head(25, 160),
    write(xm, 25, 480, 38, '#644300'),
    write(zw, widthOf(xm, 38) + 60, 480, 28, '#644300'),
    write('电话', 25, 585, 28, black),
    write(sjhm, 25, 635, 28, black),
    write('邮件', 25, 685, 28, black),
    write(dzyj, 25, 735, 28, black),
    write('地址', 25, 785, 28, black),
    ...wrap(dz, { width: 700 }, 25, 805, 28, black),
    ...wrap(`主营业务：${zyyw}`, { width: 500, most }, 200, 990, 22, black),
    square('wxewm', 25, 1010),
    write('扫码关注', 30, 1195, 22, black),
  ],

  3: ({ xm, zw, sjhm, dzyj, dz }, { colon }) => [
    head(255, 160),
    centre(xm, 505, 38, '#1B2FDC'),
    centre(zw, 575, 30, '#1B2FDC'),
    write(`手机${colon}${sjhm}`, 125, 700, 28, black),
    write(`邮件${colon}${dzyj}`, 125, 770, 28, black),
    ...wrap(`地址${colon}${dz}`, { width: 500 }, 125, 800, 28, black),
    square('wxewm', 305, 945),
    write('扫码关注', 300, 1130, 22, black),
  ],

  4: ({ xm, zw, sjhm, dzyj, gsmc, dz }) => [
    ...company(gsmc, 140, brown),
    write(xm, 125, 400, 38, brown),
    write(zw, 125, 460, 30, brown),
    rule([125, 550], [175, 550], brown),
    write('电话', 125, 600, 28, brown),
    write(sjhm, 125, 650, 28, brown),
    write('邮件', 125, 700, 28, brown),
    write(dzyj, 125, 750, 28, brown),
    write('地址', 125, 800, 28, brown),
    ...wrap(dz, { width: 500 }, 125, 818, 28, brown),
    square('wxewm', 305, 1085),
    write('扫码关注', 300, 1280, 22, white),
  ],

  5: ({ xm, zw, sjhm, dzyj, gsmc, dz }) => [
    ...company(gsmc, 200, white),
    centre(xm, 585, 38, brown),
    centre(zw, 650, 30, brown),
    write(`手机：${sjhm}`, 125, 800, 28, black),
    write(`邮件：${dzyj}`, 125, 870, 28, black),
    ...wrap(`地址：${dz}`, { width: 500 }, 125, 900, 28, black),
    square('wxewm', 305, 1085),
    write('扫码关注', 308, 1280, 22, white),
  ],

  6: ({ xm, zw, sjhm, dzyj, dz }) => [
    write(xm, 25, 168, 38, white),
    write(zw, 25, 228, 30, white),
    rule([25, 276], [80, 276], white),
    write(`电话：${sjhm}`, 25, 320, 25, white),
    write(`邮件：${dzyj}`, 25, 370, 25, white),
    ...wrap(`地址：${dz}`, { width: 700 }, 25, 380, 25, white),
    square('wxewm', 25, 1100),
    write('扫码关注', 29, 1285, 22, white),
  ],

  7: underPhoto(780, 806, 539, {
    picture: 'zyzp',
    x: -45,
    y: 0,
    width: 840,
    height: 845,
    within: [
      [0, 0],
      [795, -45],
      [750, 710],
      [-45, 755],
    ],
  }),

  8: underPhoto(782, 810, 532, {
    picture: 'zyzp',
    x: -175,
    y: 0,
    width: 1100,
    height: 1109,
    within: [
      [0, 0],
      [925, -175],
      [750, 584],
      [-175, 759],
    ],
  }),
}

/** What the card's template puts on its background; undefined without a template. The small cards of a list say less. */
export const shapesOf = (card: Card, small = false) =>
  layouts[card.mpmbid]?.(card, small ? { colon: ':', most: 3 } : { colon: '：', most: 5 })

/** Draws them; a picture that hasn't come is left out. */
export function drawShapes(
  context: CanvasRenderingContext2D,
  shapes: readonly Shape[],
  pictures: Partial<Record<CardPicture, CanvasImageSource>>,
) {
  for (const shape of shapes) {
    // The kinds of shape are told apart by the property that only one of them has.
    if ('text' in shape) {
      context.font = `${shape.size}px ${font}`
      context.fillStyle = shape.colour
      context.textAlign = shape.centred ? 'center' : 'left'
      context.fillText(shape.text, shape.x, shape.y)
    } else if ('picture' in shape) {
      const { x, y, width, height, within } = shape
      const picture = pictures[shape.picture]
      // A clip can only be widened again by `restore`; without this pair, all later shapes would
      // be cut to the outline of this picture.
      context.save()
      context.beginPath()
      if (within === 'disc') {
        context.arc(x + width / 2, y + height / 2, width / 2, 0, 2 * Math.PI)
        context.fillStyle = '#F2F2F2'
        // Filled before the picture is drawn, so a grey disc remains when the picture is missing.
        context.fill()
      } else within?.forEach(corner => context.lineTo(...corner))
      if (within) context.clip()
      // Stretched to exactly this width and height, whatever the proportions of the picture.
      if (picture) context.drawImage(picture, x, y, width, height)
      context.restore()
    } else {
      // Starts a new path, or `stroke` would draw the earlier rules again in this colour.
      context.beginPath()
      context.moveTo(...shape.from)
      context.lineTo(...shape.to)
      context.lineWidth = 2
      context.strokeStyle = shape.colour
      context.stroke()
    }
  }
}
