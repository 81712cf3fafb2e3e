import { ref } from 'vue'
import { chooseName } from '@/designs/parts/chooseName'
import { usePage } from '@/framework/pages'
import { noReply, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { GetStrDataZH } from '@/utils/util'

/** Where the themes of a category stand when they come as one text. */
const joined: Record<string, string> = { '14': 'tpflmc', '30': 'tpmc', '30fj': 'wjmc', '31': 'tpmc' }

/** The names under which an object's pictures and files are stored; "视频类型" asks for those of its videos. */
export async function GetTpztByIdFv(strBdlb: string, strBdbh: string) {
  const fields = { ...loginFields(), strBdbh, strBdlb }
  const reply = await serviceCall<Record<string, string>[]>('GetTpztByIdFv', fields)
  if (reply.code === noReply) return
  const rows = reply.code === '1000' ? rowsOf(reply) : []
  const field = joined[strBdlb]
  if (!field) return rows.map(({ mc = '' }) => mc)
  const names = GetStrDataZH(rows[0]?.[field])
  return names ? names.split(',') : []
}

/** No theme: offered like one, and stored as an empty text. */
export const noTheme = '默认空'
export const shownTheme = (theme = '') => (theme === noTheme ? '' : theme)

/**
 * The themes that an object's files can be filed under, by `title`. They are asked for at once, and again at the next
 * choice if no answer came.
 */
export function useThemes(title: string, ask: () => Promise<string[] | undefined>) {
  const page = usePage()
  const names = ref<string[]>([])
  let last: string | undefined
  // Without a login the page asks for nothing.
  let loading = session.token ? load() : Promise.resolve(false)

  async function load() {
    const found = await ask()
    if (found) names.value = [noTheme, ...found]
    return !!found
  }

  return {
    /** With "默认空" before them. */
    names,

    /** The theme that the user chooses, empty for none, or nothing on "取消". Where there are no themes nobody is asked. */
    async choose(marked = last) {
      if (!(await page.during('加载中...', loading))) await page.during('加载中...', (loading = load()))
      if (names.value.length < 2) return ''
      const name = await chooseName(title, names.value, marked === '' ? noTheme : marked)
      if (name === undefined) return
      return (last = shownTheme(name))
    },
  }
}
