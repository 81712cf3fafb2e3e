type Level = 'log' | 'warn' | 'error'

/**
 * Writes a line to the console, ending with the place in the source that wrote it.
 * Never hand it a password, a token, a login reply or a whole phone number.
 */
export function log(level: Level, ...parts: unknown[]) {
  // The first place is this function itself. Not every web view begins the list with the error's name.
  const places = [...(new Error().stack ?? '').matchAll(/([^\s(@]+):(\d+):\d+\)?$/gm)]
  const [, path = '?', line = '?'] = places[1] ?? []
  console[level](...parts, ` at ${path.replace(/^\w+:\/\/[^/]*\//, '')}:${line}`)
}
