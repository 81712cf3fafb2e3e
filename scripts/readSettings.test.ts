/*
 * Tests the form of single settings with `checkSettings`, and with `readSettings` the choice
 * between the demo company and a real service. The latter depends on the environment, which the
 * tests rewrite and `afterEach` restores.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { checkSettings, readSettings } from './readSettings'

const { env: demo } = readSettings('demo')

afterEach(() => vi.unstubAllEnvs())

test.each([
  ['https://crm.example.com/app/PhoneService.asmx', true],
  ['http://localhost:8080/PhoneService.asmx', true],
  ['/PhoneService.asmx', true],
  ['http://crm.example.com/PhoneService.asmx', false],
  ['http://localhost.acme.test/PhoneService.asmx', false],
  ['http://127.0.0.1:80@acme.test/PhoneService.asmx', false],
  ['https://crm.example.com/', false],
  ['crm.example.com/PhoneService.asmx', false],
  ['', false],
])('the address %s of the service: accepted %s', (VITE_DATAURL, accepted) => {
  const check = expect(() => checkSettings({ ...demo, VITE_DATAURL }))
  if (accepted) check.not.toThrow()
  else check.toThrow('VITE_DATAURL')
})

test('a malformed secret is named, never shown', () => {
  const check = () => checkSettings({ ...demo, VITE_CIPHER_KEY: 'too short' })
  expect(check).toThrow('VITE_CIPHER_KEY')
  expect(check).not.toThrow('too short')
})

test.each([
  ['the demo company lends a real service nothing', 'VITE_DATAURL', 'VITE_VEDIOURL'],
  ['a service without its address is not taken for the demo company', 'VITE_VEDIOURL', 'VITE_DATAURL'],
])('%s', (_, given, missing) => {
  // Starts from an environment without any of the settings, which by itself means the demo
  // company.
  for (const name of Object.keys(demo)) vi.stubEnv(name, undefined)
  expect(readSettings('production').env).toEqual(demo)
  vi.stubEnv(given, 'https://crm.example.com/PhoneService.asmx')
  // One setting is enough to leave the demo; the first one missing is then named.
  expect(() => readSettings('production')).toThrow(`${missing} is missing`)
})

test('a service on the app’s own host is not taken for the demo company', () => {
  for (const name of Object.keys(demo)) vi.stubEnv(name, undefined)
  expect(readSettings('production').demo).toBe(true)
  // All settings now equal the demo's, until the address alone is changed.
  for (const [name, value] of Object.entries(demo)) vi.stubEnv(name, value)
  vi.stubEnv('VITE_DATAURL', '/api/PhoneService.asmx')
  expect(readSettings('production').demo).toBe(false)
})
