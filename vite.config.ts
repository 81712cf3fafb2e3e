import vue from '@vitejs/plugin-vue'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'
import { defineConfig } from 'vitest/config'
import { demoCompany } from './demo/vitePlugin.ts'
import { readSettings } from './scripts/readSettings.ts'

export default defineConfig(({ mode }) => {
  const { demo, envDir } = readSettings(mode)

  return {
    envDir,
    plugins: [
      vue({ features: { optionsAPI: false } }),
      demo && demoCompany(),
      reloadForScripts,
      compileEarly,
      styleInPage(),
    ],
    define: { __DEMO__: demo },
    resolve: { alias: { '@': fileURLToPath(new URL('src', import.meta.url)) } },
    build: {
      target: ['chrome108', 'safari16'],
      assetsInlineLimit: 0,
      modulePreload: { polyfill: false },
      chunkSizeWarningLimit: 1200,
      rolldownOptions: {
        checks: { ineffectiveDynamicImport: false, pluginTimings: false },
        output: {
          codeSplitting: {
            groups: [
              { name: 'start', tags: ['$initial'], priority: 3 },
              // A group takes along what its pages import. What the first pages need stands apart: it doesn't grow
              // with the pages to come.
              { name: 'list', test: /[\\/]KhxxList\.vue$/, priority: 2 },
              { name: 'home', test: /[\\/]shell[\\/]index\.vue$/, priority: 1 },
              // What a dozen pages share comes in one file, not in as many small ones.
              { name: 'common', test: /[\\/]src[\\/]/, minShareCount: 12 },
            ],
          },
        },
      },
    },
    test: {
      // What the app logs matters only where a test fails.
      silent: 'passed-only',
      projects: [
        {
          extends: true,
          test: {
            name: 'pages',
            environment: 'happy-dom',
            include: ['src/**/*.test.ts', 'demo/**/*.test.ts', 'scripts/**/*.test.ts'],
            setupFiles: 'src/testing/setup.ts',
            // The phones of most users show the service's own time.
            env: { TZ: 'Asia/Shanghai' },
            testTimeout: 60_000,
            // Its components bring their styles along, which Node can't read by itself.
            server: { deps: { inline: ['vant'] } },
          },
        },
        {
          test: {
            name: 'browser',
            include: ['e2e/**/*.test.ts'],
            globalSetup: 'e2e/setup.ts',
            testTimeout: 60_000,
            hookTimeout: 60_000,
            // After the others, and a few at a time: each browser keeps several processors busy.
            sequence: { groupOrder: 1 },
            maxWorkers: 3,
            // A busy machine can be slower than any patience.
            retry: 1,
          },
        },
      ],
    },
  }
})

/** Pages are exchanged in place while one works on them; scripts hold the app's state, which must not exist twice. */
const reloadForScripts: Plugin = {
  name: 'reload-for-scripts',
  hotUpdate({ file, modules }) {
    if (this.environment.name !== 'client' || !modules.length || !file.endsWith('.ts')) return
    this.environment.hot.send({ type: 'full-reload' })
    return []
  },
}

/** Has browsers compile the start of the app while it still arrives: the first page needs most of it. */
const compileEarly: Plugin = {
  name: 'compile-early',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && file.isEntry) file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
    },
  },
}

/** The first page needs its style at once: it travels inside the page instead of being asked for by it. */
function styleInPage(): Plugin {
  const styles: string[] = []
  return {
    name: 'style-in-page',
    apply: 'build',
    generateBundle: {
      order: 'pre',
      handler(_, bundle) {
        for (const chunk of Object.values(bundle)) {
          if (chunk.type !== 'chunk' || !chunk.isEntry) continue
          for (const file of chunk.viteMetadata!.importedCss) {
            const style = bundle[file]
            if (style?.type === 'asset') styles.push(String(style.source))
            delete bundle[file]
          }
          chunk.viteMetadata!.importedCss.clear()
        }
      },
    },
    transformIndexHtml: html => ({
      // Nothing is drawn before the app is there, unless that takes long: then the page itself takes the mark away.
      html: html.replace('<script type="module"', '<script blocking="render" type="module"'),
      tags: [{ tag: 'style', children: styles.join(''), injectTo: 'head' }],
    }),
  }
}
