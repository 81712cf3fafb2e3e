import { dirname, join, relative, resolve, sep } from 'node:path'

const source = resolve(import.meta.dirname, '../src')

/** From below to above; of what stands in one line, neither may know the other. */
const folders = [['utils'], ['phone'], ['service', 'framework'], ['designs'], ['modules'], ['testing']]
/** The rooms of `designs`, in the same way. */
const rooms = [
  ['company'],
  ['parts'],
  ['page'],
  ['media'],
  ['form'],
  ['list'],
  ['filters'],
  ['records'],
  ['configured-form'],
  ['calls'],
  ['detail'],
  ['places'],
  ['posts'],
  ['charts'],
]

/** May something in the folder `from` import what lies in `to`? */
function allows(order, from, to) {
  const rank = name => order.findIndex(names => names.includes(name))
  return from === to || rank(to) < rank(from)
}

const camelCase = name => name.replace(/-(.)/g, (_, letter) => letter.toUpperCase())

/** Why the file may not import the other one, both as lists of folders that end in the file's name. */
function fault([folder, ...from], [otherFolder, ...to]) {
  // What lies beside the folders belongs to all.
  if (!from.length || !to.length || otherFolder === '..') return
  if (!allows(folders, folder, otherFolder)) return `${folder} may not know ${otherFolder}.`
  if (folder !== otherFolder) return
  if (folder === 'designs' && !allows(rooms, from[0], to[0]))
    return `designs/${from[0]} may not know designs/${to[0]}; scripts/importsPointOneWay.js has their order.`
  if (folder === 'modules' && from[0] !== to[0] && to.at(-1) !== camelCase(to.at(-2)))
    return `Of another area only a folder's main file may be used: ${to.at(-2)}/${camelCase(to.at(-2))}.ts.`
}

/** Keeps the folders of `src` in their order, and the areas apart. */
export default {
  create(context) {
    const parts = path => relative(source, path).split(sep)
    const from = parts(context.filename)
    if (from[0] === '..' || context.filename.endsWith('.test.ts')) return {}

    function check({ source: name }) {
      const path = name?.value
      if (typeof path !== 'string' || !/^(@\/|\.)/.test(path)) return
      const address = path.startsWith('@/')
        ? join(source, path.slice(2))
        : resolve(dirname(context.filename), path)
      const message = fault(from, parts(address))
      if (message) context.report({ node: name, message })
    }
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ImportExpression: check }
  },
}
