/**
 * The phone's key-value store: structured values, read and written at once.
 * A web view's local storage does this on every platform; a phone that refuses to store keeps the values until the app ends.
 */
const unstored = new Map<string, unknown>()

export const storage = {
  /** The stored value, or undefined when the key was never stored. */
  get<Value = unknown>(key: string): Value | undefined {
    if (unstored.has(key)) return unstored.get(key) as Value
    try {
      const text = localStorage.getItem(key)
      return text === null ? undefined : (JSON.parse(text) as Value)
    } catch {
      return undefined
    }
  },

  set(key: string, value: unknown) {
    try {
      localStorage.setItem(key, JSON.stringify(value))
      unstored.delete(key)
    } catch {
      unstored.set(key, value)
    }
  },

  remove(key: string) {
    unstored.delete(key)
    try {
      localStorage.removeItem(key)
    } catch {
      // A store that can't be reached holds nothing to remove.
    }
  },

  clear() {
    unstored.clear()
    try {
      localStorage.clear()
    } catch {
      // As above.
    }
  },
}
