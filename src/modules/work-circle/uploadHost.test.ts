/*
 * Checks which addresses yield a server name of their own and which fall back to `webname2`; port
 * 9001 counts too, because the pattern just needs ":90" after the server.
 */
import { expect, test } from 'vitest'
import { workCircleUploadHost } from './uploadHost'

test.each([
  ['http://10.20.30.40:90', 'https://10203040.example.com'],
  ['http://10.20.30.40:9001/pictures', 'https://10203040.example.com'],
  ['https://10.20.30.40:90', 'https://files.example.com'],
  ['http://pictures.example.com', 'https://files.example.com'],
  ['', 'https://files.example.com'],
])('pictures from %j belong to %s', (webname, host) =>
  expect(workCircleUploadHost({ webname, webname2: 'https://files.example.com' }, 'example.com')).toBe(host),
)
