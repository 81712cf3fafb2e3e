import { getFile, getSize } from '@/phone/http'
import { hostedFile } from '@/service/addresses'
import { storedPicture } from './storedPictures'

/** Where the pictures, files and videos in a reply lie, wherever it names them. */
export function pathsIn(value: unknown): string[] {
  if (typeof value !== 'object' || !value) return []
  return Object.entries(value).flatMap(([name, member]) =>
    ['tplj', 'wjlj', 'splj'].includes(name) && typeof member === 'string' && member
      ? member
      : pathsIn(member),
  )
}

/** What lies at an address, unless its size alone shows that it is nothing that was sent. */
async function contentAt(address: string, sizes: readonly number[]) {
  try {
    const size = await getSize(address)
    if (size !== undefined && !sizes.includes(size)) return
    return new Uint8Array(await (await getFile(address)).arrayBuffer())
  } catch {
    // What can't be read is not known to have arrived.
  }
}

const isSame = (one: Uint8Array, other: Uint8Array) =>
  one.length === other.length && one.every((byte, place) => byte === other[place])

/**
 * Those of the files that lie at these paths. Only the very same content counts: pictures that were taken one after
 * another look alike. Of several files with the same content all have arrived, or nobody knows which.
 */
export async function arrivedFiles(files: readonly File[], paths: readonly string[]) {
  const sizes = files.map(({ size }) => size)
  const stored = await Promise.all(paths.map(path => contentAt(storedPicture(path, hostedFile).full, sizes)))
  // Videos are large: they are read only where there is something to compare them with.
  if (!stored.some(Boolean)) return new Set<File>()
  const sent = await Promise.all(files.map(async file => new Uint8Array(await file.arrayBuffer())))
  const copies = (one: Uint8Array, among: typeof stored) =>
    among.filter(other => other === one || (other && isSame(one, other))).length
  return new Set(files.filter((_, place) => copies(sent[place]!, stored) >= copies(sent[place]!, sent)))
}
