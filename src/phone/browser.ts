import { webAddress } from '@/utils/webAddress'
import { isPackage } from './files'
import { native } from './platform'

/** Opens a web page in the phone's own browser; fails when it can't be opened or there is no page at the address. */
export async function openInBrowser(address: string) {
  const url = webAddress(address)
  if (!url || isPackage(url)) throw new Error('Only web pages can be opened in the browser')
  if (native) {
    const { Browser } = await import('@capacitor/browser')
    return Browser.open({ url })
  }
  const opened = window.open(url, '_blank')
  if (!opened) throw new Error('The browser opened no window')
  opened.opener = null
}
