import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { loadEnv, type Connect, type Plugin } from 'vite'
import { openDemo } from './index.ts'

/** Lets `vite` and `vite preview` answer for the company's service too. */
export function demoCompany(): Plugin {
  let cipherKey = ''
  const serve = (server: { middlewares: Connect.Server }) => {
    const { app } = openDemo({ cipherKey, report: sentence => console.error(`demo company: ${sentence}`) })
    const prefixes = app.routes.map(route => route.path.replace(/[:*].*/, ''))
    const listener = getRequestListener(
      async (request, { outgoing }) => {
        try {
          return await app.fetch(request)
        } catch {
          outgoing.destroy()
          return RESPONSE_ALREADY_SENT
        }
      },
      { overrideGlobalObjects: false },
    )
    server.middlewares.use((request, response, next) =>
      prefixes.some(prefix => request.url!.startsWith(prefix)) ? listener(request, response) : next(),
    )
  }
  return {
    name: 'demo-company',
    configResolved(config) {
      cipherKey = loadEnv(config.mode, config.envDir || config.root, 'VITE_').VITE_CIPHER_KEY ?? ''
    },
    configureServer: serve,
    configurePreviewServer: serve,
  }
}
