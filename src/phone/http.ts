const patience = 60_000

/** Sends a form and gives back the body, whatever its status. Fails when nothing comes back in time. */
export async function postForm(address: string, fields: URLSearchParams, type: string) {
  const reply = await fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': type },
    // As text, so that the browser doesn't replace the content type.
    body: fields.toString(),
    signal: AbortSignal.timeout(patience),
  })
  return reply.text()
}

/** Reads a text; any status but 200 is a failure. */
export async function getText(address: string, ms = patience) {
  const reply = await fetch(address, { signal: AbortSignal.timeout(ms), cache: 'no-store' })
  if (reply.status !== 200) throw new Error(`status ${reply.status}`)
  return reply.text()
}

/** Sends one file with further form fields and reports how much of it is on its way, in percent. */
export function uploadFile(
  address: string,
  file: File,
  fields: Record<string, string>,
  progress: (percent: number) => void = () => {},
) {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  form.append('file', file, file.name)
  return new Promise<string>((resolve, reject) => {
    // Only this older interface reports progress.
    const request = new XMLHttpRequest()
    request.open('POST', address)
    request.timeout = patience
    request.upload.onprogress = ({ loaded, total }) =>
      progress(total ? Math.floor((loaded / total) * 100) : 0)
    request.onload = () => resolve(request.responseText)
    request.onerror = request.ontimeout = () => reject(new Error('no connection'))
    request.send(form)
  })
}
