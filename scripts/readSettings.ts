import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { parseEnv } from 'node:util'
import { loadEnv } from 'vite'

const address = /^(https:\/\/[^/\s]+|http:\/\/(localhost|127\.0\.0\.1)(:\d+)?(?=\/|$)|\/)/
const addressForm = 'an https address (or, on the app’s own host, a path that begins with "/")'

const callSecret: [RegExp, string] = [/^[A-Za-z0-9]{28}$/, 'a text of exactly 28 letters and digits']

const rules: Record<string, [form: RegExp, description: string]> = {
  VITE_DATAURL: [
    new RegExp(address.source + String.raw`.*PhoneService\.asmx$`),
    `${addressForm} that ends in "/PhoneService.asmx"`,
  ],
  VITE_VEDIOURL: [address, addressForm],
  VITE_CIPHER_KEY: [/^[\x20-\x7e]{32}$/, 'a text of exactly 32 ASCII characters'],
  VITE_SHARE_WEB_HOST: [address, addressForm],
  VITE_PUBLIC_SHARE_HOST: [address, addressForm],
  VITE_TEMPLATE_HOST: [address, addressForm],
  VITE_AI_QUESTION_HOST: [address, addressForm],
  VITE_UPDATE_MANIFEST: [address, addressForm],
  VITE_MAP_SERVICE: [address, addressForm],
  VITE_MAP_TILES: [
    new RegExp(address.source + String.raw`(?=.*{z})(?=.*{x}).*{-?y}`),
    `${addressForm} with {z}, {x} and {y} in it`,
  ],
  VITE_UPLOAD_DOMAIN: [/^[a-z\d-]+(\.[a-z\d-]+)+$/i, 'a domain such as "example.com"'],
  VITE_COMPANY_NAME: [/\S/, 'the name of the company that makes the app'],
  VITE_COMPANY_PHONE: [/^[\d\s+-]+$/, 'a telephone number'],
  VITE_COMPANY_WEBSITE: [address, addressForm],
  VITE_COMPANY_RIGHTS: [
    /\S/,
    'the line that ends the about page, behind the year and the name of the company',
  ],
  VITE_CALL_SECRET_1: callSecret,
  VITE_CALL_SECRET_2: callSecret,
}

const demoFolder = join(import.meta.dirname, '../demo')

/**
 * The settings, and the folder whose .env files hold them. An app that is given none talks to the `demo` company. Once it
 * is given one it needs them all: what belongs to the demo company never stands beside a real service.
 */
export function readSettings(mode: string) {
  const given = loadEnv(mode, join(import.meta.dirname, '..'), 'VITE_')
  const names = Object.keys(rules)
  const ofDemo = parseEnv(readFileSync(join(demoFolder, '.env'), 'utf8'))
  // Tests hand the demo company's settings on through the environment: those are nobody's own.
  const demo = names.every(name => !given[name]) || names.every(name => given[name] === ofDemo[name])
  const env = demo ? loadEnv(mode, demoFolder, 'VITE_') : given
  checkSettings(env)
  return { env, demo, envDir: demo ? demoFolder : undefined }
}

/** Stops the build with a sentence that names the first setting that is missing or malformed, never its value. */
export function checkSettings(env: Record<string, string | undefined>) {
  for (const [name, [form, description]] of Object.entries(rules)) {
    if (!env[name])
      throw new Error(
        `The setting ${name} is missing: it must be ${description}. See demo/.env and the README.`,
      )
    if (!form.test(env[name])) throw new Error(`The setting ${name} is malformed: it must be ${description}.`)
  }
}
