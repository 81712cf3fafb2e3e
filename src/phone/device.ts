/*
 * Tells the phone's model, system and app version. The installed app asks Capacitor plugins,
 * loaded only when called; a browser's model and system are read from its user agent, with iOS
 * tried before Android.
 */
import { native, platform } from './platform'

interface DeviceInfo {
  model: string
  systemName: string
  systemVersion: string
}

/** What the phone says about itself. */
export async function deviceInfo(): Promise<DeviceInfo> {
  if (native) {
    const { Device } = await import('@capacitor/device')
    const { model, operatingSystem, osVersion } = await Device.getInfo()
    return { model, systemName: platform === 'ios' ? 'iOS' : operatingSystem, systemVersion: osVersion }
  }
  const { userAgent } = navigator
  // "iPhone OS 17_4" gives 17_4, returned as 17.4; without a match the empty array leaves
  // iosVersion undefined.
  const [, iosVersion] = userAgent.match(/(?:iPhone|iPad).*? OS (\d+(?:_\d+)*)/) ?? []
  if (iosVersion)
    return {
      model: userAgent.includes('iPad') ? 'iPad' : 'iPhone',
      systemName: 'iOS',
      systemVersion: iosVersion.replaceAll('_', '.'),
    }
  // "Android 14; Pixel 8)" gives 14 and Pixel 8; the model may be missing.
  const [, androidVersion, model] = userAgent.match(/Android ([\d.]+)(?:; ([^;)]+))?/) ?? []
  if (androidVersion)
    return { model: model ?? 'Android', systemName: 'Android', systemVersion: androidVersion }
  return { model: navigator.platform, systemName: 'browser', systemVersion: '' }
}

/** Number and name of the installed version; a browser has none. */
export async function installedVersion() {
  if (!native) return
  const { App } = await import('@capacitor/app')
  const { build, version } = await App.getInfo()
  return { versionCode: Number(build), versionName: version }
}
