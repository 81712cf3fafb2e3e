import { log } from '@/utils/log'
import { deviceInfo } from './device'
import { platform } from './platform'
import { storage } from './storage'

/** On an iPhone that knows the question, asks once whether the app may track its user, and keeps the answer. */
export async function askToTrack() {
  if (platform !== 'ios') return
  try {
    const { systemVersion } = await deviceInfo()
    if (parseInt(systemVersion) < 14) return
    const { AppTrackingTransparency } = await import('capacitor-plugin-app-tracking-transparency')
    const current = await AppTrackingTransparency.getStatus().catch(() => ({ status: 'notDetermined' }))
    if (current.status !== 'notDetermined') return storage.set('attStatus', current.status)
    // The system ignores the question while the app is still coming up.
    await new Promise(resolve => setTimeout(resolve, 1500))
    const answer = await AppTrackingTransparency.requestPermission().catch(() => ({ status: 'denied' }))
    storage.set('attStatus', answer.status)
  } catch (error) {
    log('warn', 'The tracking permission could not be asked for', error)
  }
}
