import { settings } from '@/settings'

/*
 * The service enciphers each block of a text alone: AES-256 in ECB mode. The browser's own cipher, many times as fast
 * as a script, offers only CBC, where each block is first mixed with the enciphered one before it. Here the mixing is undone.
 */
const size = 16
const CBC = (iv: Uint8Array<ArrayBuffer>) => ({ name: 'AES-CBC', iv })
const unmixed = CBC(new Uint8Array(size))

let key: Promise<CryptoKey> | undefined
const sharedKey = () =>
  (key ??= crypto.subtle.importKey('raw', new TextEncoder().encode(settings.cipherKey), 'AES-CBC', false, [
    'encrypt',
    'decrypt',
  ]))

/** The Base64 text of the enciphered text, under the key shared with the service. For short texts. */
export async function Encrypt(text: string) {
  const key = await sharedKey()
  const plain = new TextEncoder().encode(text)
  const missing = size - (plain.length % size)
  const padded = new Uint8Array(plain.length + missing).fill(missing)
  padded.set(plain)
  const blocks = Array.from({ length: padded.length / size }, async (_, i) => {
    const block = padded.subarray(i * size, (i + 1) * size)
    // A further block of mere padding follows.
    return new Uint8Array(await crypto.subtle.encrypt(unmixed, key, block), 0, size)
  })
  return btoa((await Promise.all(blocks)).map(block => String.fromCharCode(...block)).join(''))
}

/** The plain text; fails when the text was not enciphered under the same key. */
export async function Decrypt(text: string) {
  const key = await sharedKey()
  // Replies are long: plain loops and whole words are noticeably faster on a cheap phone.
  const binary = atob(text)
  const bytes = new Uint8Array(binary.length)
  for (let i = 0; i < bytes.length; i++) bytes[i] = binary.charCodeAt(i)
  // CBC wants to end in padding that fits its last block.
  const end = new Uint8Array(await crypto.subtle.encrypt(CBC(bytes.slice(-size)), key, new Uint8Array()))
  const closed = new Uint8Array(bytes.length + size)
  closed.set(bytes)
  closed.set(end, bytes.length)
  const plain = new Uint8Array(await crypto.subtle.decrypt(unmixed, key, closed))
  const words = new Uint32Array(plain.buffer)
  const before = new Uint32Array(bytes.buffer)
  const wordsInBlock = size / 4
  for (let i = wordsInBlock; i < words.length; i++) words[i]! ^= before[i - wordsInBlock]!

  const padding = plain.at(-1) ?? 0
  const length = plain.length - padding
  if (!padding || padding > size || plain.subarray(length).some(byte => byte !== padding))
    throw new Error('enciphered under another key')
  return new TextDecoder().decode(plain.subarray(0, length))
}
