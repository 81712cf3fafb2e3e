import { settings } from '@/settings'
import type { Flag } from '@/utils/flag'
import { getTime } from '@/utils/util'
import { plainCall } from './call'
import { session } from './session'

/**
 * A call between two people of whom neither sees the other's number. The compulsory follow-up page takes the same
 * fields in its query.
 */
interface PrivacyCall {
  /** Kind and id of the record that the call is about. */
  strBdlb: string
  strBdbh: string
  /** The number to call. */
  yhbddh: string
  /** The user's own phone, and the number that both sides see. */
  fhphone: string
  bindNbr: string
  /** Which of the company's two accounts: "1" the first, else the second. */
  sfsx_hw: string
}

/** What an employee can do with the call service, as the details of customers and records tell. */
export interface CallBinding {
  /** Privacy-number calls are possible. */
  yhbd_hw?: Flag
  /** The employee's own phone, the number that both sides see, and the account. */
  ygdh_hw?: string
  zjhm_hw?: string
  sfsx_hw?: string
}

/** The call to a number of an object. */
export const privacyCall = (
  { ygdh_hw = '', zjhm_hw = '', sfsx_hw = '1' }: CallBinding,
  object: Pick<PrivacyCall, 'strBdlb' | 'strBdbh'>,
  yhbddh: string,
): PrivacyCall => ({
  strBdlb: object.strBdlb,
  strBdbh: object.strBdbh,
  yhbddh,
  fhphone: ygdh_hw,
  bindNbr: zjhm_hw,
  sfsx_hw,
})

/** 32 digits and capital letters, as likely each as any other. */
const randomText = () =>
  Array.from(crypto.getRandomValues(new Uint32Array(32)), number => (number % 36).toString(36))
    .join('')
    .toUpperCase()

/** Has the service ring the user's phone and then connect the other number; "Success" when it will. */
export async function NewCallBack_HwFv({ yhbddh, fhphone, bindNbr, sfsx_hw, strBdlb, strBdbh }: PrivacyCall) {
  const sha2 = await import('@noble/hashes/sha2.js').catch(() => undefined)
  if (!sha2) return
  const nonce = randomText()
  const timeSign = getTime(0)
  const secret = settings.callSecrets[sfsx_hw === '1' ? 0 : 1]
  return plainCall('NewCallBack_HwFv', {
    lj: session.conn,
    strToken: session.token,
    callerNbr: `+86${fhphone}`,
    calleeNbr: `+86${yhbddh}`,
    bindNbr: `+86${bindNbr}`,
    strBdlb,
    strBdbh,
    strDbid: session.dbid,
    nonce,
    timeSign,
    Digest: btoa(String.fromCharCode(...sha2.sha256(new TextEncoder().encode(nonce + timeSign + secret)))),
    sfsx_hw,
  })
}
