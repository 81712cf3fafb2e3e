/*
 * Puts three sources behind one local HTTPS address: the hand-written limit pages, the files of a
 * build, and the demo company's routes for whatever no file answers. A middleware around them
 * compresses text and sets the caching headers. The caller gets the address, a function that
 * closes the server, and the demo object itself, whose data it can change while the server runs.
 */
import { serve } from '@hono/node-server'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { createSecureServer } from 'node:http2'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { brotliCompressSync, constants } from 'node:zlib'
import { loadEnv, runnerImport } from 'vite'

const root = join(import.meta.dirname, '..')

/** Serves a build and the demo company the way a good host would: HTTP/2, brotli, files that stay cached. */
export async function serveBuild(folder) {
  const { module } = await runnerImport(join(root, 'demo/index.ts'))
  const demo = module.openDemo({ cipherKey: loadEnv('demo', join(root, 'demo'), 'VITE_').VITE_CIPHER_KEY })

  const host = new Hono()
  // The order matters: the compression wraps what is registered after it, and the demo's routes
  // come last because the static handlers pass on what they don't find.
  host.use(brotli())
  host.use('/limit/*', serveStatic({ root: import.meta.dirname }))
  host.use(serveStatic({ root: folder }))
  host.route('/', demo.app)

  const server = serve({
    fetch: host.fetch,
    hostname: '127.0.0.1',
    port: 0,
    createServer: createSecureServer,
    serverOptions: certificate(),
  })
  // With port 0 the system picks a free port, which can be read only once the server listens.
  await new Promise(resolve => server.once('listening', resolve))
  return { address: `https://127.0.0.1:${server.address().port}`, demo, close: () => server.close() }
}

function brotli() {
  // Packed bodies of GET replies by path, without the query. Quality 11 is slow, so each path pays
  // for it once, in the warming round; other replies are packed anew at quality 5.
  const files = new Map()
  return async (c, next) => {
    await next()
    const type = c.res.headers.get('content-type') ?? ''
    if (!/html|javascript|css|json|svg|text/.test(type) || !c.res.body) return
    const isFile = c.req.method === 'GET'
    const pack = async () =>
      brotliCompressSync(await c.res.arrayBuffer(), {
        params: { [constants.BROTLI_PARAM_QUALITY]: isFile ? 11 : 5 },
      })
    const body = (isFile && files.get(c.req.path)) || (await pack())
    if (isFile) files.set(c.req.path, body)

    const lasting = isFile && !type.includes('html')
    c.res = new Response(body, c.res)
    c.res.headers.set('content-encoding', 'br')
    c.res.headers.set('content-length', String(body.length))
    c.res.headers.set('cache-control', lasting ? 'public, max-age=31536000, immutable' : 'no-cache')
  }
}

/** Self-signed and made anew at each start; the benchmark's browser accepts it. */
function certificate() {
  const folder = mkdtempSync(join(tmpdir(), 'bench-'))
  try {
    execFileSync(
      'openssl',
      [
        ...['req', '-x509', '-newkey', 'ec', '-pkeyopt', 'ec_paramgen_curve:prime256v1', '-nodes'],
        ...['-days', '30', '-subj', '/CN=127.0.0.1', '-addext', 'subjectAltName=IP:127.0.0.1'],
        ...['-keyout', join(folder, 'key'), '-out', join(folder, 'cert')],
      ],
      { stdio: 'ignore' },
    )
    // Both files are read into memory before `finally` removes the folder.
    return { key: readFileSync(join(folder, 'key')), cert: readFileSync(join(folder, 'cert')) }
  } finally {
    rmSync(folder, { recursive: true })
  }
}
