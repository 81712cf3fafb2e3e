import { computed, ref } from 'vue'
import type { ListPaging } from '@/designs/list/listPaging'
import type { TaskRow } from './smartTasks'

/** The tasks of a list that are to be handled together. Overdue ones can't be. */
export function useTicks(list: ListPaging<TaskRow>) {
  const ticked = ref(new Set<string>())
  const rows = computed(() => list.pages.flat().filter(({ state }) => state !== '已过期'))
  const all = computed(() => !!rows.value.length && rows.value.every(({ id }) => ticked.value.has(id)))

  return {
    has: ({ id }: TaskRow) => ticked.value.has(id),
    all,
    /** In the order of the list. */
    rows: () => rows.value.filter(({ id }) => ticked.value.has(id)),

    toggle({ id }: TaskRow) {
      if (!ticked.value.delete(id)) ticked.value.add(id)
    },
    toggleAll: () => (ticked.value = new Set(all.value ? [] : rows.value.map(({ id }) => id))),
    clear: () => ticked.value.clear(),
  }
}
