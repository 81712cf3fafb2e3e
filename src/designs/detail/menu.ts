import { openPage } from '@/framework/pages'
import { staticFile } from '@/service/addresses'
import { type Flag, isOn } from '@/utils/flag'

/** A button of the bar below a detail, or of its menus: it opens something, or a menu of its own. */
export interface MenuButton {
  label: string
  /** Address of the icon, and a word on it. */
  icon: string
  mark?: string
  open?(): unknown
  menu?: MenuButton[]
}

export const menuIcon = (name: string) => staticFile(`/fvxcxtp/common/${name}.png`)

/** An entry that the company has added to the menu. */
export interface MenuEntry {
  txtitle: string
  /** Address of the icon; the text on it, shown when `txcount` is 1. */
  txvalue: string
  txtitle2?: string
  txcount?: Flag
  /** What a menu shows of a long title. */
  txtitle3?: string
  /** Id of the form whose records the entry lists. */
  id?: string
}

/** The entry as a menu shows it. */
export const menuButton = (entry: MenuEntry, open: () => unknown): MenuButton => ({
  label: menuLabel(entry.txtitle, entry.txtitle3),
  icon: entry.txvalue,
  mark: isOn(entry.txcount) ? entry.txtitle2 : '',
  open,
})

function menuLabel(title: string, short?: string) {
  if (title.length < 3) return `${title}列表`
  return (title.length > 4 && short) || title
}

/** The lists of what belongs to an object, by the title of their entry. */
const lists: Record<string, string> = {
  工作圈: '/packageC/pages/Znbd/ZnjlGzrz/ZnjlGzrz',
  日程: '/packageC/pages/Znbd/ZnjlRcxx/ZnjlRcxx',
  智能任务: '/packageB/pages/Khxx/ZnrwSubList/ZnrwSubList',
  付款: '/packageD/pages/Cwxx/FkglSubList/FkglSubList',
  收款: '/packageD/pages/Cwxx/SkglSubList/SkglSubList',
  约看: '/packageB/pages/Khxx/YkglSublList/YkglSublList',
  带看: '/packageB/pages/Khxx/DkglSubList/DkglSubList',
  面访: '/packageC/pages/Znbd/ZnjlMfList/ZnjlMfList',
  图片: '/packageC/pages/Znbd/ZnjlTp/ZnjlTp',
}

/** Opens the list that an entry stands for; `further` are those that only such an object has. */
export function openList(
  { txtitle, id }: Pick<MenuEntry, 'txtitle' | 'id'>,
  object: { strBdlb: string; strBdbh: string; strBdmc: string; strBdid: string },
  further: Record<string, string> = {},
) {
  const list = further[txtitle] ?? lists[txtitle]
  if (list) openPage(list, object)
  // The records of one of the company's forms, which count as records even under a customer.
  else if (id)
    openPage('/packageC/pages/Znbd/ZnjlSuList/ZnjlSuList', {
      mkmc: txtitle,
      bdid: id,
      strBdbh: object.strBdbh,
      strBdlb: '14',
    })
}
