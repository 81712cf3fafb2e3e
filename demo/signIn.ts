import { demoAccounts } from './accounts.ts'
import { openCipher } from './cipher.ts'
import { openDemo } from './index.ts'

const cipherKey = 'a-key-of-32-letters-for-the-test'
const { encipher, decipher } = openCipher(cipherKey)

type Fields = { file?: File } & { [field: string]: string | number | File | undefined }

/** A demo company of its own, and somebody signed in who asks it: for tests of the operations. */
export async function signIn(name: string) {
  const reports: string[] = []
  const demo = openDemo({ cipherKey, report: sentence => reports.push(sentence) })

  const post = async (operation: string, { file, ...fields }: Fields, host = '') => {
    const body = file ? new FormData() : new URLSearchParams()
    for (const [field, value] of Object.entries(fields)) body.append(field, String(value))
    if (file) (body as FormData).append('file', file)
    const reply = await demo.app.request(`${host}/PhoneService.asmx/${operation}`, { method: 'POST', body })
    return reply.text()
  }

  /** A session of an employee; `ask` adds the login to the fields and reads the reply, enciphered or not. */
  async function as(name: string) {
    const { phone, password } = demoAccounts.find(one => one.name === name)!
    const credentials = { userName: encipher(phone), strPassword: encipher(password) }
    const login = JSON.parse(decipher(await post('Login_MiniProgrameAppFv', credentials))).returnModel.value
    const [lj, token, strDbid] = [login.conn, login.xcxtoken, login.dbid]
    const common = { lj, strLj: lj, token, strToken: token, strtoken: token, strDbid }
    return async (operation: string, fields: Fields = {}, host = '') => {
      const text = await post(operation, { ...common, ...fields }, host)
      if (/^[A-Za-z0-9+/=]{40,}$/.test(text)) return JSON.parse(decipher(text)).returnModel
      return text.startsWith('{') ? JSON.parse(text).returnModel : text
    }
  }

  return { company: demo.companies[0], demo, reports, as, ask: await as(name) }
}
