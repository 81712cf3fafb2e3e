import { platform } from './platform'

/**
 * The bar above an iPhone's keyboard: with it number keyboards are closed, which have no key for that. Other phones have
 * none. While the plugin is there the keyboard covers nothing, since the web view ends above it.
 */
export async function showKeyboardBar(isVisible: boolean) {
  if (platform !== 'ios') return
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible })
}
