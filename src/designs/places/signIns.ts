import { storedPictures } from '@/designs/media/storedPictures'
import { exactTime, shortExactTime } from '@/utils/dates'
import { cleanText, cut, given } from '@/utils/util'
import type { Mark } from './map'

/** An employee was at a place. */
export interface SignIn {
  id: string
  /** Who it was: name, department and photo. */
  ygxm?: string
  bmmc?: string
  zstp?: string
  /** Name of the place, its address, and where it lies on the map. */
  ddmc?: string
  dddz?: string
  jingdu?: string
  weidu?: string
  djsj?: string
  bz?: string
  qdtplist?: { tplj?: string }[]
}

/** A sign-in ready to be shown. */
export const signInRow = (row: SignIn) => ({
  ...given(row),
  time: shortExactTime(row.djsj),
  clock: exactTime(row.djsj).slice(11),
  ddmc: cleanText(row.ddmc),
  dddz: cleanText(row.dddz),
  shortAddress: cut(cleanText(row.dddz), 18, 18),
  bz: cleanText(row.bz),
  pictures: storedPictures(row.qdtplist),
})
export type SignInRow = ReturnType<typeof signInRow>

/** Those of them that lie somewhere on the map, as it shows them. */
export const marksOf = (rows: readonly SignIn[]): Mark[] =>
  rows
    .map(({ weidu, jingdu, ddmc }) => ({
      latitude: Number(weidu),
      longitude: Number(jingdu),
      label: cleanText(ddmc),
    }))
    .filter(({ latitude, longitude }) => latitude && longitude)
