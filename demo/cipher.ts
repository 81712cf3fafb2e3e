import { ecb } from '@noble/ciphers/aes.js'

/** The service's side of the cipher that it shares with the client. */
export function openCipher(key: string) {
  const bytes = new TextEncoder().encode(key)
  return {
    encipher: (text: string) =>
      Buffer.from(ecb(bytes).encrypt(new TextEncoder().encode(text))).toString('base64'),
    decipher: (text: string) =>
      new TextDecoder().decode(ecb(bytes).decrypt(new Uint8Array(Buffer.from(text, 'base64')))),
  }
}
