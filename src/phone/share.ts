import { copyText } from './clipboard'
import { saveInBrowser } from './files'
import { native } from './platform'

export interface Link {
  title: string
  text?: string
  url: string
}

/**
 * Offers a link to the apps that the phone can share with. A browser can't know them: there the address is
 * "copied", and the user pastes it where it is wanted. Fails when nothing can be shared.
 */
export async function shareLink(link: Link): Promise<'shared' | 'cancelled' | 'copied'> {
  if (!native) {
    await copyText(link.url)
    return 'copied'
  }
  const { Share } = await import('@capacitor/share')
  return outcomeOf(() => Share.share(link))
}

/** Offers a picture to other apps. A browser that can't do that saves it. Fails when nothing can be shared. */
export async function sharePicture(file: File): Promise<'shared' | 'cancelled' | 'saved'> {
  if (native) {
    const [{ Directory, Filesystem }, { Share }] = await Promise.all([
      import('@capacitor/filesystem'),
      import('@capacitor/share'),
    ])
    const { uri } = await Filesystem.writeFile({
      path: file.name,
      data: await base64(file),
      directory: Directory.Cache,
    })
    return outcomeOf(() => Share.share({ files: [uri] }))
  }
  if (navigator.canShare?.({ files: [file] })) return outcomeOf(() => navigator.share({ files: [file] }))
  saveInBrowser(file, file.name)
  return 'saved'
}

let underWay: Promise<'shared' | 'cancelled'> | undefined

/** A phone refuses to share twice at a time: a second tap gets the outcome of the first. */
const outcomeOf = (share: () => Promise<unknown>) =>
  (underWay ??= share()
    .then(
      () => 'shared' as const,
      error => {
        // A browser calls it an "AbortError".
        if (/cancel|abort/i.test(String(error))) return 'cancelled' as const
        throw error
      },
    )
    .finally(() => (underWay = undefined)))

const base64 = (file: File) =>
  new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result).replace(/^.*,/, ''))
    reader.onerror = () => reject(reader.error!)
    reader.readAsDataURL(file)
  })
