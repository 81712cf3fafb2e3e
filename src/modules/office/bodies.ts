import { packedHtmlCall } from '@/service/call'
import { readerFields } from '@/service/session'

/** The body of a notice ("ggtz") or a mail ("qyxx"), as HTML. */
export const GetGgtzXqNrFv = (strLx: 'ggtz' | 'qyxx', strId: string) =>
  packedHtmlCall('GetGgtzXqNrFv', { ...readerFields(), strLx, strId })
