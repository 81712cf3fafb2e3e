import { inject, type InjectionKey, provide } from 'vue'
import { type Department, departmentTree } from '@/designs/company/departments'
import { type Detail, useDetail } from '@/designs/page/detail'

type Ask = typeof departmentTree

const treesKey: InjectionKey<Map<Ask, Detail<Department[]>>> = Symbol('department trees')

/** Lets all `PersonField`s of a form share one department tree. */
export const shareDepartmentTrees = () => provide(treesKey, new Map())

/** The departments with their employees, loaded by the first field that needs them. */
export function useDepartmentTree(ask: Ask) {
  const trees = inject(treesKey, undefined)
  const shared = trees?.get(ask)
  if (shared) return shared
  const tree = useDetail(ask)
  trees?.set(ask, tree)
  tree.load()
  return tree
}
