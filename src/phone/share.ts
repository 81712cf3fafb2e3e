import { copyText } from './clipboard'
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
  try {
    await Share.share(link)
    return 'shared'
  } catch (error) {
    if (/cancel/i.test(String(error))) return 'cancelled'
    throw error
  }
}
