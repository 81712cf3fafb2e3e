import type { RightQuestion } from '@/designs/page/rightCheck'
import type { Reply } from '@/service/call'
import type { PagingOptions } from './listPaging'
import type { RowAction } from './rowActions'

/** A list of what belongs to one object, such as its follow-ups or tasks, as `SubLists.vue` shows it. */
export interface SubList<Item = unknown, Row = unknown> {
  load(pageNo: number): Promise<Reply<Item[]>>
  prepareRow(item: Item): Row
  noRight?: PagingOptions<Item, Row, object>['noRight']
  /** The add icon: what the service is asked, and the page that it leads to. */
  add?: { right(): RightQuestion; open(): void }
  actions?: RowAction<Row>[]
}

/** Declares one; what its actions get is the row that `prepareRow` makes. */
export const subList = <Item, Row>(list: SubList<Item, Row>) => list
