import type { Company, Subject } from '../company.ts'
import type { UploadedFile } from '../operations.ts'

/** A file that the company keeps, under the path that replies name. */
export interface Upload extends UploadedFile {
  path: string
}

declare module '../company.ts' {
  interface Company {
    uploads: Upload[]
  }
}

/** The path of a picture that is drawn from its name, such as `picture('flat-3')`. */
export const picture = (name: string) => `/uploads/pics/${name}.png`

/** The path of the same picture as lists show it. */
export const small = (path: string) => path.replace('/pics/', '/pics/small/')

/** Keeps an uploaded file and returns its path. */
export function keepFile(company: Company, file: UploadedFile): string {
  const folder = file.type.startsWith('image/') ? 'pics' : 'files'
  const extension = /\.\w+$/.exec(file.name)?.[0] ?? ''
  const path = `/uploads/${folder}/${company.newId()}${extension}`
  company.uploads.push({ ...file, path })
  return path
}

export const uploads: Subject = { tables: { uploads: () => [] } }
