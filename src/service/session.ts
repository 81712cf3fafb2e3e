import { globalData } from '@/globalData'
import { storage } from '@/phone/storage'

/** What the service tells about an employee who signed in. */
export interface LoginResult {
  xcxtoken: string
  xcxtokensj: string
  /** Base addresses of pictures and of the file host. */
  webname: string
  webname2: string
  /** Number and name of the department, the employee's own number, name, telephone and photo. */
  bmbh: string
  bmmc: string
  id: string
  ygxm: string
  ygdh: string
  zstp: string
  /** Company and position. */
  gsmc: string
  zwmc: string
  /** Connection value and database id of the tenant. */
  conn: string
  dbid: string
  /** Review flag as stored, and as kept while the app runs. */
  xcxshzt: string
  IsShwzh: string
  /** The app's number at the service. */
  appid: string
}

const inStore = (key: string) => String(storage.get(key) ?? '')

/** The session as this window's user began it. It stands in for the store once that is somebody else's. */
let own: Record<string, unknown> = {}

function text(key: string): string {
  const stored = inStore(key)
  // Lists ask with each row: whose the store is matters only where it differs.
  return stored !== own[key] && wasReplaced() ? String(own[key]) : stored
}

/** The signed-in employee, read afresh from the store at each use. What was never stored is the empty text. */
export const session = {
  get token() {
    return inStore('token')
  },
  /** The tenant connection value, sent as `lj`. */
  get conn() {
    return text('conn')
  },
  get dbid() {
    return text('dbid')
  },
  get webname() {
    return text('webname')
  },
  get webname2() {
    return text('webname2')
  },
  get dlbmbh() {
    return text('dlbmbh')
  },
  get dlygbh() {
    return text('dlygbh')
  },
  get dlbmmc() {
    return text('dlbmmc')
  },
  get dlygxm() {
    return text('dlygxm')
  },
  get dlzstp() {
    return text('dlzstp')
  },
  get dlygdh() {
    return text('dlygdh')
  },
  get xcxBh() {
    return text('xcxBh')
  },
  /** True while the company's app is under review: pages are then read-only. */
  get inReview() {
    return inStore('IsShwzh') === '1'
  },
}

/** Not by the connection value: like the token, it may change with each login. */
const userOf = (dbid = '', id = '') => `${dbid} ${id}`
const storedUser = () => userOf(inStore('dbid'), inStore('dlygbh'))

/** Who has signed in in this window. Other windows of a browser share the store, and may have changed it since. */
let user: string | undefined

/** Somebody else has signed in in another window, or the user has signed out there: nothing goes out in their name. */
export const wasReplaced = (): boolean => !!user && user !== storedUser()

/**
 * Remembers who is signed in in this window, and later tells whether it is still the same employee: what somebody has
 * begun never goes on in the name of the next one. What is about to change the store asks `wasReplaced` too.
 */
export function rememberUser() {
  const former = user
  return () => former === user
}

/** What nearly every request carries. Operations that spell a field otherwise name their fields themselves. */
export const loginFields = () => ({ lj: session.conn, strToken: session.token })

/**
 * What goes along with operations that the service knows without a login, although they read or change what belongs to
 * its users: so it can tell whose request it is. Empty this for a service that refuses what it doesn't know.
 */
export const unaskedLogin = loginFields

/** The same as the operations of mails, notices and knowledge spell it. */
export const readerFields = () => ({ lj: session.conn, token: session.token })

let latestChange = 0

/**
 * Begins a login. The returned function says whether it still counts, which it does until somebody begins another one
 * or signs out; given the result, it stores it.
 */
export function beginSession() {
  latestChange++
  return acceptUntilChange()
}

/** The same for a login that renews the session. Its result must belong to whoever has begun it, and is still signed in. */
export function renewSession() {
  const renewed = user
  const accept = acceptUntilChange()
  return (login?: LoginResult) =>
    user === renewed &&
    !wasReplaced() &&
    (!login || !renewed || userOf(login.dbid, login.id) === renewed) &&
    accept(login)
}

function acceptUntilChange() {
  const change = latestChange
  return (login?: LoginResult) => {
    if (change !== latestChange) return false
    if (login) storeSession(login)
    return true
  }
}

export function storeSession(login: LoginResult) {
  const stored = {
    isout: '',
    token: login.xcxtoken,
    tokensj: login.xcxtokensj,
    webname: login.webname,
    webname2: login.webname2,
    dlbmbh: login.bmbh,
    dlygbh: login.id,
    dlbmmc: login.bmmc,
    dlygxm: login.ygxm,
    dlzstp: login.zstp,
    dlygdh: login.ygdh,
    gsmc: login.gsmc,
    zwmc: login.zwmc,
    conn: login.conn,
    strDbid: login.dbid,
    dbid: login.dbid,
    IsShwzh: login.xcxshzt,
    xcxBh: login.appid,
  }
  for (const [key, value] of Object.entries(stored)) storage.set(key, value ?? '')
  user = storedUser()
  own = { ...session }
  Object.assign(globalData, { strDbid: login.dbid, IsShwzh: login.IsShwzh, xcxBh: login.appid })
}

/** Goes on with the stored session in an app that was loaded anew. */
export function resumeSession() {
  user = storedUser()
  own = { ...session }
  Object.assign(globalData, {
    strDbid: session.dbid,
    IsShwzh: Number(session.inReview),
    xcxBh: session.xcxBh,
  })
}

/** Ends the session. What the next login needs, and what the phone remembers of its user, stays. */
export function endSession() {
  latestChange++
  user = undefined
  const emptied = [
    'token',
    'tokensj',
    'webname',
    'dlbmbh',
    'dlygbh',
    'dlbmmc',
    'dlygxm',
    'dlzstp',
    'dlygdh',
    'gsmc',
    'zwmc',
  ]
  for (const key of emptied) storage.set(key, '')
  storage.set('isout', '退出')
}
