/*
 * Finds the program file of a browser for scripts that drive one, and installs one if need be. A
 * path in `CHROMIUM` decides alone; otherwise `search` looks, `install` runs once, and `search`
 * looks again.
 */
import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { chromium } from 'playwright-core'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome', 'msedge']

/**
 * Linux has no entry here; `search` then goes on without usual places.
 */
const usualPlaces = {
  darwin: ['Google Chrome', 'Chromium', 'Microsoft Edge'].map(
    name => `/Applications/${name}.app/Contents/MacOS/${name}`,
  ),
  win32: [process.env.PROGRAMFILES, process.env['PROGRAMFILES(X86)'], process.env.LOCALAPPDATA]
    .filter(folder => folder !== undefined)
    .flatMap(folder => [
      join(folder, 'Google/Chrome/Application/chrome.exe'),
      join(folder, 'Microsoft/Edge/Application/msedge.exe'),
    ]),
}

function search() {
  const ending = process.platform === 'win32' ? '.exe' : ''
  const folders = (process.env.PATH ?? '').split(delimiter)
  // The first existing file wins, and names count before folders: `chromium` in the last folder of
  // PATH beats `google-chrome` in the first. The browser that Playwright downloads comes last.
  return [
    ...names.flatMap(name => folders.map(folder => join(folder, name + ending))),
    ...(usualPlaces[process.platform] ?? []),
    chromium.executablePath(),
  ].find(file => existsSync(file))
}

function install() {
  // The whole line has to match, so a system that only has `ID_LIKE=debian` doesn't count.
  const debian = existsSync('/etc/os-release') && /^ID=debian$/m.test(readFileSync('/etc/os-release', 'utf8'))
  // `getuid` doesn't exist on Windows, so the test for Debian has to stand before it.
  const command =
    debian && process.getuid() === 0
      ? 'apt-get update -qq && apt-get install -qq --no-install-recommends chromium'
      : 'npx playwright-core install --no-shell chromium'
  console.log(`The browser tests found no Chromium or Chrome and install one now: ${command}`)
  // Standard output belongs to the tests.
  execSync(command, { stdio: ['ignore', 2, 2], env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } })
}

/** The program file of a Chromium or Chrome. Where the machine has none, one is installed. */
export function findBrowser() {
  const chosen = process.env.CHROMIUM
  if (chosen) {
    if (existsSync(chosen)) return chosen
    throw new Error(`The setting CHROMIUM names ${chosen}, and there is no such file.`)
  }
  const found = search()
  if (found) return found
  try {
    install()
  } catch {
    // The command has said why; what to do follows.
  }
  // Looking again, rather than trusting the command, finds the browser wherever it was put.
  const installed = search()
  if (installed) return installed
  throw new Error(
    'No Chromium or Chrome could be installed. Install one yourself, or name its program file in the setting CHROMIUM.',
  )
}
