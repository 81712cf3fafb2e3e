/*
 * Checks the browser-based cipher against a second implementation under the same key, in both
 * directions.
 */
import { expect, test } from 'vitest'
import { settings } from '@/settings'
import { openCipher } from '../../demo/cipher'
import { Decrypt, Encrypt } from './cipher'

const service = openCipher(settings.cipherKey)

// Fifteen bytes leave room for one of padding; sixteen need a whole further block.
test.each(['', 'a', '15 letters long', 'sixteen letters.', '手机号码13800000001', '客户'.repeat(3000)])(
  'client and service read each other’s texts (%#)',
  async text => {
    expect(service.decipher(await Encrypt(text))).toBe(text)
    expect(await Decrypt(service.encipher(text))).toBe(text)
  },
)

// The last two have whole blocks, so only the padding check can refuse them.
test.each([
  '',
  '<html>',
  'YWJj',
  btoa('x'.repeat(32)),
  openCipher('another-key-with-just-32-letters').encipher('客户'),
])('what the service did not encipher is refused (%#)', async text => {
  await expect(Decrypt(text)).rejects.toThrow()
})
