import { fileURLToPath } from 'node:url'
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

  const outDir = fileURLToPath(new URL('../node_modules/.e2e', import.meta.url))
  const { NODE_ENV } = process.env
  process.env.NODE_ENV = 'production'
  await build({ mode: 'demo', logLevel: 'warn', build: { outDir, emptyOutDir: true } })
  process.env.NODE_ENV = NODE_ENV
  const server = await preview({
    mode: 'demo',
    build: { outDir },
    preview: { port: 5300, host: '127.0.0.1' },
  })
  provide('address', server.resolvedUrls!.local[0]!)
  return () => server.close()
}
