import type { RightQuestion } from '@/designs/page/rightCheck'
import type { PagingOptions } from './listPaging'
import type { RowAction } from './rowActions'

/** A list of what belongs to one object, such as its follow-ups or tasks, as `SubLists.vue` shows it. */
export interface SubList<Item = unknown, Row = unknown, Filters = object> extends PagingOptions<
  Item,
  Row,
  object,
  Filters
> {
  prepareRow(item: Item, position: number): Row
  /** The add icon: what the service is asked, unless everyone may, and the page that it leads to. */
  add?: { right?(): RightQuestion; open(): void }
  actions?: RowAction<Row>[]
}

/** Declares one; what its actions get is the row that `prepareRow` makes. */
export const subList = <Item, Row, Filters = object>(list: SubList<Item, Row, Filters>) => list
