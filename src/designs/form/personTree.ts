import { inject, type InjectionKey, provide } from 'vue'
import { type Department, departmentTree } from '@/designs/company/departments'
import { type Loading, useLoading } from '@/designs/page/loading'

type Ask = typeof departmentTree

const treesKey: InjectionKey<Map<Ask, Loading<Department[]>>> = Symbol('department trees')

/** Lets all `PersonField`s of a form share one department tree. */
export const shareDepartmentTrees = () => provide(treesKey, new Map())

/** The departments with their employees, loaded by the first field that needs them. */
export function useDepartmentTree(ask: Ask) {
  const trees = inject(treesKey, undefined)
  const shared = trees?.get(ask)
  if (shared) return shared
  const tree = useLoading(ask)
  trees?.set(ask, tree)
  tree.load()
  return tree
}
