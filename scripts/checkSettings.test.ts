/*
 * Checks which service addresses the settings accept, and that a complaint names the setting
 * without its value. Each case changes one setting of the demo company.
 */
import { loadEnv } from 'vite'
import { expect, test } from 'vitest'
import { checkSettings } from './checkSettings'

const demo = loadEnv('demo', '.', 'VITE_')

test.each([
  ['https://crm.example.com/app/PhoneService.asmx', true],
  ['http://localhost:8080/PhoneService.asmx', true],
  ['/PhoneService.asmx', true],
  ['http://crm.example.com/PhoneService.asmx', false],
  ['https://crm.example.com/', false],
  ['crm.example.com/PhoneService.asmx', false],
  ['', false],
])('the address %s of the service: accepted %s', (VITE_DATAURL, accepted) => {
  // The other settings stay as the demo has them, so an error can be traced to the address.
  const check = expect(() => checkSettings({ ...demo, VITE_DATAURL }))
  if (accepted) check.not.toThrow()
  else check.toThrow('VITE_DATAURL')
})

test('a malformed secret is named, never shown', () => {
  const check = () => checkSettings({ ...demo, VITE_CIPHER_KEY: 'too short' })
  expect(check).toThrow('VITE_CIPHER_KEY')
  expect(check).not.toThrow('too short')
})
