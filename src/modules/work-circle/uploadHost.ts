import { session } from '@/service/session'
import { settings } from '@/settings'

/**
 * Where the pictures of posts are sent: the server that pictures come from, under a name of its own. From
 * "http://10.20.30.40:90/…" follows "https://10203040." and the domain; other addresses name no such server, and the
 * company's file host takes the pictures.
 */
export function workCircleUploadHost(
  { webname, webname2 }: Pick<typeof session, 'webname' | 'webname2'> = session,
  domain = settings.uploadDomain,
) {
  const [, server] = /^http:\/\/(.+?):90/.exec(webname) ?? []
  return server ? `https://${server.replaceAll('.', '')}.${domain}` : webname2
}
