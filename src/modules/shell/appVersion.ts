import { installedVersion } from '@/phone/device'
import { storage } from '@/phone/storage'
import { log } from '@/utils/log'

/** What the about page tells of the installed version. */
export interface VersionInfo {
  versionCode: number
  versionName: string
  /** When the version was last read, in milliseconds. */
  lastCheckTime: number
}

/** Stands for a version that the phone doesn't tell. */
const unknownVersion = 100

/** Reads the installed version and keeps it. */
export async function getAppVersionInfo() {
  let versionCode = unknownVersion
  let versionName = '1.0.0'
  try {
    const installed = await installedVersion()
    if (installed?.versionCode) versionCode = installed.versionCode
    if (installed?.versionName) versionName = installed.versionName
  } catch (error) {
    log('warn', 'The installed version could not be read', error)
  }
  if (versionCode === unknownVersion) {
    const kept = storage.get<Partial<VersionInfo>>('app_version_info')
    versionCode = kept?.versionCode ?? versionCode
    versionName = kept?.versionName ?? versionName
  }
  const version: VersionInfo = { versionCode, versionName, lastCheckTime: Date.now() }
  storage.set('app_version_info', version)
  return version
}
