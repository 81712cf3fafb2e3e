import { userGoesBack } from './framework/pages'
import { globalData } from './globalData'
import { deviceInfo } from './phone/device'
import { showKeyboardBar } from './phone/keyboard'
import { native } from './phone/platform'
import { storage } from './phone/storage'
import { listOf } from './service/call'
import { log } from './utils/log'

/** Runs once at each start of the app. */
export async function launched() {
  storage.set('logs', [Date.now(), ...listOf(storage.get<number[]>('logs'))])
  if (native) listenToBackKey()
  showKeyboardBar(true)
  // Its code must be here before a new version takes the place of the old files.
  setTimeout(
    () =>
      import('./newVersion').then(
        ({ watchForNewVersion }) => watchForNewVersion(),
        () => {},
      ),
    5000,
  )
  try {
    const { model, systemName } = await deviceInfo()
    globalData.isIphoneX = model.includes('iPhone') || systemName.includes('iOS')
    storage.set('modelmes', model)
  } catch (error) {
    log('warn', 'The phone tells nothing about itself', error)
  }
}

/**
 * The phone's back key takes the app's way back. On the first page it leaves the app, which stays open behind the
 * others: whoever comes back soon needn't sign in again.
 */
async function listenToBackKey() {
  const { App } = await import('@capacitor/app')
  App.addListener('backButton', () => {
    if (!userGoesBack()) App.minimizeApp()
  })
}
