/*
 * Prepares what the tests share: it finds a browser, builds the app into a temporary folder,
 * serves it, and provides the browser and the address, which the phones read with `inject`. The
 * function it returns stops the server and removes the folder.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build, preview } from 'vite'
import type { TestProject } from 'vitest/node'
import { findBrowser } from '../scripts/findBrowser.mjs'

declare module 'vitest' {
  interface ProvidedContext {
    browser: string
    address: string
  }
}

/** Builds the app with the demo company's settings and serves both. */
export default async function setup({ provide }: TestProject) {
  provide('browser', findBrowser())

  const outDir = mkdtempSync(join(tmpdir(), 'lilan-'))
  const { NODE_ENV } = process.env
  // Vitest sets this to `test`, and Vite keeps a value that it finds, so the build would otherwise
  // not be one for production.
  process.env.NODE_ENV = 'production'
  await build({ mode: 'demo', logLevel: 'warn', build: { outDir, emptyOutDir: true } })
  process.env.NODE_ENV = NODE_ENV
  const server = await preview({
    mode: 'demo',
    build: { outDir },
    preview: { port: 5300, host: '127.0.0.1' },
  })
  provide('address', server.resolvedUrls!.local[0]!)
  return async () => {
    await server.close()
    rmSync(outDir, { recursive: true })
  }
}
