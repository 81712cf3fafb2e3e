import { ref } from 'vue'
import { chooseName } from '@/designs/parts/chooseName'
import { usePage } from '@/framework/pages'
import { noReply, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { GetStrDataZH } from '@/utils/util'

/** Where the themes of a category stand when they come as one text. */
const joined: Record<string, string> = { '14': 'tpflmc', '30': 'tpmc', '30fj': 'wjmc', '31': 'tpmc' }

/** No theme: offered like one, and stored as an empty text. */
export const noTheme = '默认空'
export const shownTheme = (theme = '') => (theme === noTheme ? '' : theme)

/**
 * The names under which an object's pictures and files are stored, "默认空" before them; "视频类型" asks for those of its
 * videos.
 */
export async function GetTpztByIdFv(strBdlb: string, strBdbh: string) {
  const fields = { ...loginFields(), strBdbh, strBdlb }
  const reply = await serviceCall<Record<string, string>[]>('GetTpztByIdFv', fields)
  if (reply.code === noReply) return
  if (reply.code !== '1000') return []
  const rows = rowsOf(reply)
  const field = joined[strBdlb]
  const names = field ? GetStrDataZH(rows[0]?.[field]).split(',') : rows.map(({ mc = '' }) => mc)
  return [noTheme, ...names.filter(Boolean)]
}

/**
 * The themes that an object's files can be filed under, by `title`. They are asked for at once, and again at the next
 * choice if no answer came. Fewer than `least` names are no choice.
 */
export function useThemes(title: string, ask: () => Promise<string[] | undefined>, least = 2) {
  const page = usePage()
  const names = ref<string[]>([])
  let last: string | undefined
  // Without a login the page asks for nothing.
  let loading = session.token ? load() : Promise.resolve(false)

  async function load() {
    const found = await ask()
    if (found) names.value = found
    return !!found
  }

  return {
    names,

    /**
     * The theme that the user chooses, empty for none, or nothing on "取消" and for a page that was left. Where there is
     * no choice nobody is asked.
     */
    async choose(marked = last) {
      if (!(await page.during('加载中...', loading))) await page.during('加载中...', (loading = load()))
      if (!page.onTop) return
      if (names.value.length < least) return ''
      const name = await chooseName(title, names.value, marked === '' ? noTheme : marked)
      if (name === undefined) return
      return (last = shownTheme(name))
    },
  }
}
