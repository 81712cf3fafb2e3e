import { openPage, type Query } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { hostedFile, staticFile } from '@/service/addresses'
import { fileHostCall, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { uploadCall, type UploadProgress } from '@/service/upload'
import { given } from '@/utils/util'
import { qrPicture, templatePicture } from '../marketing'

/** Name, mobile phone, position, e-mail, company, address and main business. */
const textNames = ['xm', 'sjhm', 'zw', 'dzyj', 'gsmc', 'dz', 'zyyw'] as const
/** Head picture, WeChat code, company logo and professional photo. */
const pictureNames = ['tx', 'wxewm', 'gslogo', 'zyzp'] as const

export type CardTexts = Record<(typeof textNames)[number], string>
export type CardPicture = (typeof pictureNames)[number]
type CardPictures = Record<CardPicture, string>

/** A business card as it is shown: its pictures are full addresses, and empty where there is none. */
export interface Card extends CardTexts, CardPictures {
  /** The template's number, "1" to "8", or nothing; and its background. */
  mpmbid: string
  mpmbbjt: string
}

/** The same as the service keeps it. */
type BusinessCard = Partial<Card>

const valuesOf = <Name extends string>(names: readonly Name[], value: (name: Name) => string) =>
  Object.fromEntries(names.map(name => [name, value(name)])) as Record<Name, string>

export const textsOf = (row: Partial<CardTexts>) => valuesOf(textNames, name => row[name] ?? '')
export const picturesOf = (row: Partial<CardPictures>) =>
  valuesOf(pictureNames, name => hostedFile(row[name]))

/** A template without a background stands on a plain one. */
export const background = (path?: string) => templatePicture(path) || staticFile('/fvxcxtp/common/nompbj.jpg')

export function cardOf(stored: BusinessCard): Card {
  const row = given(stored)
  return {
    ...textsOf(row),
    ...picturesOf(row),
    mpmbid: row.mpmbid ?? '',
    mpmbbjt: background(row.mpmbbjt),
  }
}

/** The card with the QR code of its owner in the place of each missing picture. */
export const withCode = (card: Card, ygid?: string): Card => ({
  ...card,
  ...valuesOf(pictureNames, name => card[name] || qrPicture(undefined, ygid)),
})

/** Where the card lies that is to become a picture. */
const stored = {
  strGsmc: 'gsmc',
  strWxewm3: 'wxewm',
  strTx3: 'tx',
  strGslogo3: 'gslogo',
  strZyzp3: 'zyzp',
  strMbbjt: 'mpmbbjt',
} as const
const asked = {
  strMbid: 'mpmbid',
  strXm: 'xm',
  strZw: 'zw',
  strSjhm: 'sjhm',
  strDzyj: 'dzyj',
  strDz: 'dz',
  strZyyw: 'zyyw',
} as const

/** Opens the page that makes a picture of the card. */
export function openCard(card: Card) {
  for (const [key, name] of Object.entries(stored)) storage.set(key, card[name])
  openPage(
    '/packageD/pages/Qrsz/DownMp/DownMp',
    Object.fromEntries(Object.entries(asked).map(([key, name]) => [key, card[name]])),
  )
}

/** The card that the page was opened with. */
export const openedCard = (query: Query) =>
  Object.fromEntries([
    ...Object.entries(stored).map(([key, name]) => [name, storage.get(key) ?? '']),
    ...Object.entries(asked).map(([key, name]) => [name, query[key] ?? '']),
  ]) as Card

/** The signed-in employee's card; any code but "1000" means that there is none yet. */
export const GetMdmpXqFv = () => serviceCall<BusinessCard[]>('GetMdmpXqFv', loginFields())

/** Its pictures alone. */
export const GetMdmpTpXqFv = () => serviceCall<Partial<CardPictures>[]>('GetMdmpTpXqFv', loginFields())

export const SetWdmpFv = ({ xm, sjhm, zw, dzyj, gsmc, dz, zyyw }: CardTexts) =>
  serviceCall('SetWdmpFv', {
    ...loginFields(),
    strXm: xm,
    strSjhm: sjhm,
    strZw: zw,
    strDzyj: dzyj,
    strGsmc: gsmc,
    strDz: dz,
    strZyyw: zyyw,
    strMpshowhtml: '',
    strMplasthtml: '',
  })

export const UpdateWdmpmbFv = (strMbid: string) =>
  serviceCall('UpdateWdmpmbFv', { ...loginFields(), strMbid })

const kindOf = (picture: CardPicture) => String(pictureNames.indexOf(picture) + 1)

export const ModifyWdmptpFv = (picture: CardPicture, file: File, progress: UploadProgress) =>
  uploadCall('ModifyWdmptpFv', file, { strTplx: kindOf(picture) }, progress)

export const DeleteWdmptpFv = (picture: CardPicture) =>
  fileHostCall('DeleteWdmptpFv', { ...loginFields(), strLx: kindOf(picture) })

/** A design for cards: its number, a sample of it, and the background that comes with it. */
export interface CardTemplate {
  id: string
  mbyt?: string
  mbbjt?: string
}

export const GetMpmbListFv = (PageNo: number) =>
  serviceCall<CardTemplate[]>('GetMpmbListFv', { ...loginFields(), PageNo, PageSize: 9 })

/** A card in the list of all, with its owner's department, number and name. */
export interface ListedCard extends BusinessCard {
  id: string
  bmbh: string
  ygbh: string
  ygmc?: string
}

export const GetMdmpListFv = (filters: Record<string, string>, PageNo: number) =>
  serviceCall<ListedCard[]>('GetMdmpListFv', { ...loginFields(), ...filters, PageNo, PageSize: 9 })

/** Deletes a card, in spite of its name. */
export const ModifyWdmpFv = (strMpid: string) => fileHostCall('ModifyWdmpFv', { ...loginFields(), strMpid })
