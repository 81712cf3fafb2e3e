import { emojiCode, linesOf } from '@/utils/util'

/** Pictures, files or comments of a post; `value` is no list when there are none. */
interface Attached<Row> {
  count?: string
  value?: Row[]
}

/** A post of the work circle as the service sends it. */
export interface WorkCirclePost {
  id: string
  /** Text as typed, see `PostMarkup`. */
  nr?: string
  /** Time, author and the path of the author's photo. */
  fbsj?: string
  fbrbh?: string
  fbrmc?: string
  fbzstp?: string
  /** Anything but "0": red dots on the photos. */
  sfyhd?: string
  /** What the post is about: "6" a customer, "14" a record, and its id. For good news `bdbh` is the deal's id. */
  bdlb?: string
  bdbh?: string
  /** Its kind (for a record, the form's name), its own name and the form's id. */
  bddxmc?: string
  bddxmc2?: string
  bddxmc3?: string
  /** Flags that the record's page is opened with. */
  sfygj?: string
  sfytx?: string
  /** "成交喜报": good news of a deal. */
  fl?: string
  /** The mentioned employee; 0 or empty when there is none. */
  atrbh?: string
  /** Paths of small and full pictures. */
  tpxx?: Attached<{ tplj: string; bigtplj: string }>
  /** Path and name of files. */
  wjxx?: Attached<{ wjlj: string; wjmc: string }>
  /** The post that this one forwards, and its id; "0" when there is none. */
  zfxx?: { returnModel?: Attached<WorkCirclePost> }
  zfyyid?: string
  fhxx?: Attached<WorkCircleReply>
  /** "0": the user doesn't keep it. */
  sfsc?: string
  /** How many like it; whether the user does, unless empty; anything but "0": its author hasn't seen all of them. */
  templikenum?: string
  tempsflike?: string
  dianzansfyd?: string
}

export interface WorkCircleReply {
  id?: string
  /** Its post. */
  gzqid?: string
  nr?: string
  /** Time, author and the path of the author's photo. */
  hfsj?: string
  hfrmc?: string
  hfzstp?: string
}

/** A stretch of a post's text, or the name of an emoji picture. */
interface PostPiece {
  text?: string
  emoji?: string
  look?: PostLook
}

export type PostLook = 'mention' | 'goodNews'

/**
 * Cuts the text of a post into what is shown in its own way: "[微笑]" is a picture, the first "@[name]" a coloured
 * mention without its brackets, the first "【喜报】" is red, as far as these `looks` are wanted. Everything else stays as
 * typed, HTML included.
 */
export function PostMarkup(text: string | undefined, looks: readonly PostLook[] = ['mention', 'goodNews']) {
  const pieces: PostPiece[] = []
  const add = (text: string, look?: PostPiece['look']) => {
    const last = pieces.at(-1)
    if (last?.text && last.look === look) last.text += text
    else if (text) pieces.push({ text, look })
  }
  let mention: 'none' | 'open' | 'over' = looks.includes('mention') ? 'none' : 'over'
  let goodNews = !looks.includes('goodNews')

  const parts = linesOf(text).split(emojiCode)
  parts.forEach((part, place) => {
    // Every second part is the name of an emoji.
    if (place % 2) return pieces.push({ emoji: part })
    for (const token of part.split(/(@\[|\]|【喜报】)/)) {
      if (token === '@[' && mention === 'none') {
        mention = 'open'
        add('@', 'mention')
      } else if (token === ']' && mention === 'open') {
        mention = 'over'
      } else if (token === '【喜报】' && !goodNews) {
        goodNews = true
        add(token, 'goodNews')
      } else {
        add(token, mention === 'open' ? 'mention' : undefined)
      }
    }
  })
  return pieces
}
