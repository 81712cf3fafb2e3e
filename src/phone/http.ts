import { native } from './platform'

const patience = 60_000

/** Gives up after a while. In the installed app a request goes on even then, since it doesn't heed the signal. */
function inTime<Result>(ms: number, work: (signal: AbortSignal) => Promise<Result>) {
  const givingUp = new AbortController()
  return new Promise<Result>((resolve, reject) => {
    const timer = setTimeout(() => {
      reject(new Error('no answer in time'))
      givingUp.abort()
    }, ms)
    work(givingUp.signal)
      .then(resolve, reject)
      .finally(() => clearTimeout(timer))
  })
}

/** Sends a form and gives back what was answered, whatever the status. Fails when nothing comes back in time. */
export const postForm = (address: string, fields: URLSearchParams, type: string) =>
  inTime(patience, async signal => {
    const reply = await fetch(address, {
      method: 'POST',
      headers: { 'Content-Type': type },
      // As text, so that the browser doesn't replace the content type.
      body: fields.toString(),
      signal,
    })
    return { ok: reply.ok, body: await reply.text() }
  })

/** Reads a text; any status but 200 is a failure. */
export const getText = (address: string, ms = patience) =>
  inTime(ms, async signal => {
    const reply = await fetch(address, { signal, cache: 'no-store' })
    if (reply.status !== 200) throw new Error(`status ${reply.status}`)
    return reply.text()
  })

/** Reads a picture or another file; any status but 200 is a failure. */
export const getFile = (address: string, cache?: RequestCache) =>
  inTime(patience, async signal => {
    const reply = await fetch(address, { signal, cache })
    if (reply.status !== 200) throw new Error(`status ${reply.status}`)
    return reply.blob()
  })

/** How large a file is, in bytes; nothing where its host doesn't say. */
export const getSize = (address: string) =>
  inTime(patience, async signal => {
    const { ok, headers } = await fetch(address, { method: 'HEAD', signal, cache: 'no-store' })
    return (ok && Number(headers.get('content-length'))) || undefined
  })

/**
 * The largest file that can be sent, in bytes. In the installed app a file crosses the bridge as text and stands in the
 * phone's memory several times over, and a cheap phone grants an app less than 200 MB.
 */
export const largestUpload = native ? 25 * 1024 * 1024 : Infinity

let bridge: Promise<unknown> = Promise.resolve()

/** For the same reason the installed app sends one file after another. */
function inTurn<Result>(work: () => Promise<Result>) {
  if (!native) return work()
  const turn = bridge.then(work)
  bridge = turn.catch(() => {})
  return turn
}

/**
 * Sends one file with further form fields. A browser reports how much of it is on its way, in percent; the installed
 * app can't.
 */
export function uploadFile(
  address: string,
  file: File,
  fields: Record<string, string>,
  progress: (percent: number) => void = () => {},
) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  form.append('file', file, file.name)
  const send = (signal: AbortSignal) =>
    new Promise<string>((resolve, reject) => {
      // Only this older interface reports progress.
      const request = new XMLHttpRequest()
      request.open('POST', address)
      request.upload.onprogress = ({ loaded, total }) =>
        progress(total ? Math.floor((loaded / total) * 100) : 0)
      request.onload = () => resolve(request.responseText)
      request.onerror = () => reject(new Error('no connection'))
      signal.onabort = () => request.abort()
      request.send(form)
    })
  // A large file takes its time, even at 20 kB a second.
  return inTurn(() => inTime(patience + file.size / 20, send))
}
