import { readdirSync, readFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { chromium } from 'playwright-core'
import { findBrowser } from './findBrowser.mjs'

const icon = `data:image/svg+xml;base64,${readFileSync('icon.svg', 'base64')}`

/** How the drawing stands in each picture of a phone project. */
const styles = {
  'ic_launcher.png': 'width: 100vw; border-radius: 22%',
  'ic_launcher_round.png': 'width: 100vw; border-radius: 50%',
  // The phone cuts a shape of its own out of the middle two thirds. Around them the edge of the drawing goes on.
  'ic_launcher_foreground.png': `width: 66.67vw; border: 16.67vw solid; border-image: url(${icon}) 1`,
  'AppIcon-512@2x.png': 'width: 100vw',
  'splash.png': 'width: 16vmax; border-radius: 22%',
}

/** Draws icon.svg into the icons and start pictures of a phone project, each in the size that it has. */
export async function drawIcon(folder) {
  const browser = await chromium.launch({ executablePath: findBrowser() })
  const page = await browser.newPage()
  for (const file of readdirSync(folder, { recursive: true })) {
    const style = styles[basename(file).replace(/^splash-.*/, 'splash.png')]
    if (!style) continue
    const path = join(folder, file)
    const picture = readFileSync(path)
    await page.setViewportSize({ width: picture.readUInt32BE(16), height: picture.readUInt32BE(20) })
    await page.setContent(
      `<body style="margin: 0; height: 100vh; display: grid; place-content: center"><img src="${icon}" style="${style}">`,
    )
    await page.screenshot({ path, omitBackground: basename(file).startsWith('ic_') })
  }
  await browser.close()
}
