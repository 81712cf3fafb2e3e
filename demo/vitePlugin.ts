/*
 * Answers for the demo company inside Vite's own dev and preview servers, so that one address
 * serves the app and its service. Both server hooks hand `serve` a way to load the company's
 * module, and differ in nothing else. Each request first loads that module, opens a new company if
 * the module changed, and then goes to the company or on to Vite, depending on its path. The key
 * is read when the request opens a company, long after `configResolved` has set it.
 */
import { getRequestListener } from '@hono/node-server'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { fileURLToPath } from 'node:url'
import { type Connect, type Plugin, runnerImport } from 'vite'
import type { Demo } from './index.ts'

type Module = typeof import('./index.ts')
const file = fileURLToPath(new URL('index.ts', import.meta.url))

/** Lets `vite` and `vite preview` answer for the company's service too. An edit in this folder opens the company anew. */
export function demoCompany(): Plugin {
  let cipherKey = ''

  function serve(middlewares: Connect.Server, load: () => Promise<Module>) {
    let module: Module | undefined
    let demo: Demo | undefined
    let prefixes: string[]

    const listener = getRequestListener(
      async (request, { outgoing }) => {
        try {
          return await demo!.app.fetch(request)
        } catch {
          outgoing.destroy()
          return RESPONSE_ALREADY_SENT
        }
      },
      { overrideGlobalObjects: false },
    )
    middlewares.use(async (request, response, next) => {
      try {
        const latest = await load()
        // Vite returns the same module object until an edit invalidates it, so identity is enough
        // to notice a change. Nothing is awaited between this check and the assignments, so two
        // simultaneous requests can't open two companies. If opening throws, `module` keeps its
        // old value and the next request tries again.
        if (latest !== module) {
          const opened = latest.openDemo({
            cipherKey,
            report: sentence => console.error(`demo company: ${sentence}`),
          })
          // Who is signed in stays so.
          demo?.companies.forEach(({ sessions }, place) => (opened.companies[place]!.sessions = sessions))
          demo = opened
          module = latest
          // Cuts a route at its first parameter or wildcard: `/files/:name` becomes `/files/`. A
          // route that starts with a wildcard would leave `/`, and take every request away from
          // Vite.
          prefixes = demo.app.routes.map(route => route.path.replace(/[:*].*/, ''))
        }
      } catch (error) {
        return next(error)
      }
      if (prefixes.some(prefix => request.url!.startsWith(prefix))) await listener(request, response)
      else next()
    })
  }

  return {
    name: 'demo-company',
    configResolved(config) {
      cipherKey = config.env.VITE_CIPHER_KEY
    },
    configureServer(server) {
      serve(server.middlewares, () => server.ssrLoadModule(file) as Promise<Module>)
    },
    configurePreviewServer(server) {
      let loading: ReturnType<typeof runnerImport<Module>> | undefined
      serve(server.middlewares, async () => (await (loading ??= runnerImport<Module>(file))).module)
    },
  }
}
