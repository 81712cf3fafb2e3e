import { uploadCall, type UploadProgress } from '@/service/upload'

/** Replaces a picture that belongs to a setting. */
export const UploadImageByCsmcFv = (file: File, strCsmc: string, progress: UploadProgress) =>
  uploadCall('UploadImageByCsmcFv', file, { strCsmc }, progress)

/** Replaces the picture of a place. */
export const AddGgwFileFv = (file: File, strCsmc: string, strid: string, progress: UploadProgress) =>
  uploadCall('AddGgwFileFv', file, { strCsmc, strid }, progress)
