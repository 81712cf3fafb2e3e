interface NativeBridge {
  getPlatform(): 'android' | 'ios' | 'web'
}

/** The app's shell puts its bridge into the page before any script runs; a plain browser has none. */
const bridge = (globalThis as { Capacitor?: NativeBridge }).Capacitor

export const platform = bridge?.getPlatform() ?? 'web'

/** True inside the installed app, false in a browser. */
export const native = platform !== 'web'
