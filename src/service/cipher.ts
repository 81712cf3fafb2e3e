import { ecb } from '@noble/ciphers/aes.js'
import { settings } from '@/settings'

const cipher = () => ecb(new TextEncoder().encode(settings.cipherKey))

/** The Base64 text of the enciphered text: AES-256, each block alone, under the key shared with the service. */
export function Encrypt(text: string) {
  const bytes = cipher().encrypt(new TextEncoder().encode(text))
  return btoa(Array.from(bytes, byte => String.fromCharCode(byte)).join(''))
}

/** The plain text; throws when the text was not enciphered under the same key. */
export function Decrypt(text: string) {
  const bytes = Uint8Array.from(atob(text), character => character.charCodeAt(0))
  return new TextDecoder().decode(cipher().decrypt(bytes))
}
