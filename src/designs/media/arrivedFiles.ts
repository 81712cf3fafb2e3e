import { getFile, getSize } from '@/phone/http'
import { hostedFile } from '@/service/addresses'
import { storedPicture } from './storedPictures'

/** Where the pictures, files and videos in a reply lie, wherever it names them. */
function addressesIn(value: unknown): string[] {
  if (typeof value !== 'object' || !value) return []
  return Object.entries(value).flatMap(([name, member]) =>
    ['tplj', 'wjlj', 'splj'].includes(name) && typeof member === 'string' && member
      ? storedPicture(member, hostedFile).full
      : addressesIn(member),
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
 * Those of the files that a reply about their `owner` names. Only the very same content counts: pictures that were taken
 * one after another look alike. Each stored file stands for one that was sent.
 */
export async function arrivedFiles(files: readonly File[], owner: unknown) {
  const sizes = files.map(({ size }) => size)
  const contents = await Promise.all(addressesIn(owner).map(address => contentAt(address, sizes)))
  const arrived = new Set<File>()
  for (const file of files) {
    const sent = new Uint8Array(await file.arrayBuffer())
    const place = contents.findIndex(content => content && isSame(content, sent))
    if (place < 0) continue
    contents.splice(place, 1)
    arrived.add(file)
  }
  return arrived
}
