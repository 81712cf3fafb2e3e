import { saveInBrowser } from './files'
import { native, platform } from './platform'

/** The app's own plugin in phone-plugins/app-update. */
interface AppUpdatePlugin {
  canInstall(): Promise<{ allowed: boolean }>
  openInstallSettings(): Promise<void>
  install(options: { path: string }): Promise<void>
}

const plugin = async () => {
  const { registerPlugin } = await import('@capacitor/core')
  // Not the plugin itself: a promise would take it for a promise.
  return { appUpdate: registerPlugin<AppUpdatePlugin>('AppUpdate') }
}

/** A downloaded package: its path on the phone, or its content in a browser. */
export type UpdatePackage = string | Blob

/** Packages come over HTTPS only, or from the host that the app itself came from. */
export function isSafePackageAddress(address: string) {
  try {
    const { protocol, origin } = new URL(address)
    return protocol === 'https:' || (!native && origin === location.origin)
  } catch {
    return false
  }
}

/** Downloads a package and reports how much of it has arrived. Undefined when the server doesn't have it. */
export async function downloadPackage(
  address: string,
  progress: (percent: number) => void,
  signal: AbortSignal,
): Promise<UpdatePackage | undefined> {
  if (!isSafePackageAddress(address)) throw new Error('not a safe address')
  const report = (loaded: number, total: number) => total && progress(Math.floor((loaded / total) * 100))
  return native ? downloadOnPhone(address, report, signal) : downloadInBrowser(address, report, signal)
}

type Report = (loaded: number, total: number) => void

async function downloadOnPhone(url: string, report: Report, signal: AbortSignal) {
  const { Directory, Filesystem } = await import('@capacitor/filesystem')
  const listener = await Filesystem.addListener(
    'progress',
    status => status.url === url && report(status.bytes, status.contentLength),
  )
  const place = { path: 'update.apk', directory: Directory.Cache }
  try {
    const { path } = await Filesystem.downloadFile({
      ...place,
      url,
      progress: true,
      connectTimeout: 60_000,
      readTimeout: 60_000,
    })
    // The phone can't break a download off; what nobody waits for any more is thrown away.
    if (signal.aborted) await Filesystem.deleteFile(place)
    signal.throwIfAborted()
    return path
  } finally {
    listener.remove()
  }
}

async function downloadInBrowser(address: string, report: Report, signal: AbortSignal) {
  const reply = await fetch(address, { signal, cache: 'no-store' })
  if (reply.status !== 200) return
  const total = Number(reply.headers.get('Content-Length'))
  const parts: Uint8Array<ArrayBuffer>[] = []
  let loaded = 0
  const reader = reply.body!.getReader()
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    parts.push(part.value)
    report((loaded += part.value.length), total)
  }
  return new Blob(parts, { type: 'application/vnd.android.package-archive' })
}

/**
 * Hands a package to the system's installer. The plugin names this app as the one to be installed, so the system
 * refuses a package of another name; and it never replaces an installed app by one that is signed with another key.
 * A browser can't install: the package goes to its downloads, and the promise fails so that the user is told.
 */
export async function installPackage(update: UpdatePackage) {
  if (typeof update === 'string') {
    await inForeground()
    return (await plugin()).appUpdate.install({ path: update })
  }
  saveInBrowser(update, 'update.apk')
  throw new Error('A browser leaves the installation to its user')
}

/** The system asks its user before it installs, and only over the app that is in use. */
const inForeground = () =>
  new Promise<void>(resolve => {
    const look = () => {
      if (document.hidden) return
      document.removeEventListener('visibilitychange', look)
      resolve()
    }
    document.addEventListener('visibilitychange', look)
    look()
  })

/** Android asks its user to allow each app that installs packages. */
export const mayInstallPackages = async () =>
  platform !== 'android' || (await (await plugin()).appUpdate.canInstall()).allowed

/** Opens the phone's setting in which the user allows it. */
export const openInstallSettings = async () => (await plugin()).appUpdate.openInstallSettings()
