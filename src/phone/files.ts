import { decoded } from '@/utils/webAddress'
import { native } from './platform'

function fileName(address: string) {
  const name = decoded(new URL(address).pathname.split('/').at(-1) || 'file')
  // The phone's viewer takes the path for an address: with these it would look for another file.
  return name.replace(/[/\\%#?]/g, '_')
}

/** Whether a phone would offer to install what lies there. Only the app's own updates may lead to that. */
export const isPackage = (address: string) => /\.apk$/i.test(fileName(address))

/**
 * Downloads a file and opens it in the phone's viewer; a browser keeps it among its downloads.
 * Fails without a connection; a file that isn't there (any status but 200) opens nothing.
 */
export async function downloadAndOpen(address: string, signal: AbortSignal) {
  const name = fileName(address)
  if (native) {
    const [{ Directory, Filesystem }, { FileOpener }] = await Promise.all([
      import('@capacitor/filesystem'),
      import('@capacitor-community/file-opener'),
    ])
    const { path } = await Filesystem.downloadFile({
      url: address,
      path: name,
      directory: Directory.Cache,
      connectTimeout: 60_000,
      readTimeout: 60_000,
    })
    // The phone can't break a download off.
    if (path && !signal.aborted) await FileOpener.open({ filePath: path })
    return
  }
  const reply = await fetch(address, { signal })
  if (reply.status !== 200) return
  saveInBrowser(await reply.blob(), name)
}

/** Puts a file among the browser's downloads. */
export function saveInBrowser(content: Blob, name: string) {
  const link = document.createElement('a')
  link.href = URL.createObjectURL(content)
  link.download = name
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
