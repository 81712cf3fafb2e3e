import { getText } from '@/phone/http'
import { storage } from '@/phone/storage'
import { settings } from '@/settings'
import { log } from '@/utils/log'

/** What the maker's site says about the newest version. */
export interface UpdateManifest {
  versionNumer?: number | string
  versionName?: string
  updateSize?: string
  updateTip?: string
  isForceUpdate?: boolean
  description?: string | string[]
  downloadUrl?: string
}

const pause = 4 * 60 * 60 * 1000

/** Asks for the newest version, at most every four hours; undefined when the installed one is as new. */
export async function checkForUpdates(currentVersion: number) {
  const now = Date.now()
  if (now - (storage.get<number>('lastUpdateCheckTime') ?? 0) < pause) return
  try {
    const manifest: UpdateManifest = JSON.parse(await getText(settings.updateManifest, 10_000))
    storage.set('lastUpdateCheckTime', now)
    const newest = Math.trunc(Number(manifest.versionNumer)) || 0
    if (newest > currentVersion) return manifest
  } catch (error) {
    // The next login page asks again.
    log('warn', 'The newest version could not be read', error)
  }
}

/** The notes of a version, one text for each. */
export function updateNotes(description: UpdateManifest['description']) {
  if (Array.isArray(description)) return description
  if (description) return description.split('\n').filter(line => line.trim())
  return ['1. 修复已知问题\n2. 优化用户体验']
}
