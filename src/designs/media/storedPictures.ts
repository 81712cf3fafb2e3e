import { hostedFile } from '@/service/addresses'

/** The addresses of a stored picture: a small one for lists, and the full one. */
export interface StoredPicture {
  small: string
  full: string
}

/** Reads the path of a picture, which may name either of them. */
export function storedPicture(path: string | null | undefined, address = hostedFile): StoredPicture {
  const small = path?.includes('/small') ? path : path?.replace('/pics', '/pics/small')
  return { small: address(small), full: address(small?.replace('/pics/small/', '/pics/')) }
}
