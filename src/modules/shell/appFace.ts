import { serviceCall } from '@/service/call'
import { session } from '@/service/session'
import { uploadCall, type UploadProgress } from '@/service/upload'

/** One picture place of the company's app. The first row also carries the app's name and icon. */
export interface FaceRow {
  id: string
  ggmc: string
  ggtplj: string | null
  xcxname?: string | null
  xcxtb?: string | null
}

export const GetGgwgllistXqFv = () =>
  serviceCall<FaceRow[]>('GetGgwgllistXqFv', { lj: session.conn, strDbid: '' })

/** Replaces a picture that belongs to a setting. */
export const UploadImageByCsmcFv = (file: File, strCsmc: string, progress: UploadProgress) =>
  uploadCall('UploadImageByCsmcFv', file, { strCsmc }, progress)

/** Replaces the picture of a place. */
export const AddGgwFileFv = (file: File, strCsmc: string, strid: string, progress: UploadProgress) =>
  uploadCall('AddGgwFileFv', file, { strCsmc, strid }, progress)
