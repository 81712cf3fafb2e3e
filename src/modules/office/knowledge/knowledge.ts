import { htmlCall, serviceCall } from '@/service/call'
import { readerFields } from '@/service/session'

/** An entry of the company's knowledge base. */
export interface Knowledge {
  id: string
  bt?: string
  /** Who registered it, and when. */
  djbmmc?: string
  djygxm?: string
  djsj?: string
  /** "1" = featured. */
  sfjh?: string
}

/** One page of the entries of a type, by the type's name. */
export const GetZskListFv = ({ zslx, gjz }: { zslx: string; gjz: string }, PageNo: number) =>
  serviceCall<Knowledge[]>('GetZskListFv', { ...readerFields(), zslx, gjz, PageNo, PageSize: 10 })

/** The body of an entry, as HTML. */
export const GetZskxxNrByIDFv = (strId: string) => htmlCall('GetZskxxNrByIDFv', { ...readerFields(), strId })
