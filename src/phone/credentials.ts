import { native } from './platform'

/** What the user signed in with, kept to renew the session without asking again. */
interface Credentials {
  userName: string
  userPassword: string
}

/** Where the phone refuses to store them, they last until the app ends: the former ones may be somebody else's. */
let unstored: Credentials | undefined

/** Puts the credentials into the phone's protected storage, in the place of the former ones. */
export async function keepCredentials(credentials: Credentials) {
  unstored = credentials
  const store = await protectedStore()
  await store.set('userName', credentials.userName)
  await store.set('userPassword', credentials.userPassword)
  unstored = undefined
}

export async function keptCredentials(): Promise<Credentials | undefined> {
  if (unstored) return unstored
  const store = await protectedStore()
  const [userName, userPassword] = await Promise.all([store.get('userName'), store.get('userPassword')])
  return userName && userPassword ? { userName, userPassword } : undefined
}

interface ProtectedStore {
  set(name: string, text: string): Promise<unknown>
  get(name: string): Promise<string | null | undefined>
}

async function protectedStore(): Promise<ProtectedStore> {
  if (!native) return browserStore
  const { SecureStorage } = await import('@aparajita/capacitor-secure-storage')
  return {
    set: (name, text) => SecureStorage.set(name, text),
    get: async name => (await SecureStorage.get(name)) as string | null,
  }
}

/** In a browser the texts lie enciphered under a key that no script can read out, only use. */
const browserStore: ProtectedStore = {
  async set(name, text) {
    const iv = crypto.getRandomValues(new Uint8Array(12))
    const bytes = await crypto.subtle.encrypt(
      { name: 'AES-GCM', iv },
      await browserKey(),
      new TextEncoder().encode(text),
    )
    await inDatabase('readwrite', table => table.put({ iv, bytes }, name))
  },
  async get(name) {
    const kept = await inDatabase<{ iv: Uint8Array<ArrayBuffer>; bytes: ArrayBuffer } | undefined>(
      'readonly',
      table => table.get(name),
    )
    if (!kept) return
    return new TextDecoder().decode(
      await crypto.subtle.decrypt({ name: 'AES-GCM', iv: kept.iv }, await browserKey(), kept.bytes),
    )
  },
}

async function browserKey() {
  const kept = await inDatabase<CryptoKey | undefined>('readonly', table => table.get('key'))
  if (kept) return kept
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, ['encrypt', 'decrypt'])
  await inDatabase('readwrite', table => table.put(key, 'key'))
  return key
}

function inDatabase<Result>(mode: IDBTransactionMode, work: (table: IDBObjectStore) => IDBRequest) {
  return new Promise<Result>((resolve, reject) => {
    const opening = indexedDB.open('credentials', 1)
    opening.onupgradeneeded = () => opening.result.createObjectStore('credentials')
    opening.onerror = () => reject(opening.error)
    opening.onsuccess = () => {
      const database = opening.result
      const transaction = database.transaction('credentials', mode)
      const request = work(transaction.objectStore('credentials'))
      transaction.oncomplete = () => resolve(request.result as Result)
      transaction.onabort = () => reject(transaction.error)
      database.close()
    }
  })
}
