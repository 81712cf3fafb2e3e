type Level = 'log' | 'warn' | 'error'

/**
 * Writes a line to the console, ending with the place in the source that wrote it.
 * Never hand it a password, a token, a login reply or a whole phone number.
 */
export function log(level: Level, ...parts: unknown[]) {
  const caller = new Error().stack?.split('\n')[2] ?? ''
  const [, path = '?', line = '?'] = caller.match(/([^\s(]+?):(\d+):\d+\)?$/) ?? []
  console[level](...parts, ` at ${path.replace(/^https?:\/\/[^/]+\//, '')}:${line}`)
}
