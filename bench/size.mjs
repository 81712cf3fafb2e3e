/*
 * Follows the static imports and styles of a build's chunks and adds up their compressed sizes,
 * counting for a page only what earlier pages have not already brought.
 */
import { basename } from 'node:path'
import { brotliCompressSync } from 'node:zlib'

/** How much code pages bring, from what `vite build` gives back: in kB, as it travels. */
export function codeSizes({ output }) {
  const files = new Map(output.map(file => [file.fileName, file]))
  // A chunk carries `code`, a style sheet `source`. Each file is compressed by itself, as it is
  // sent.
  const size = name => brotliCompressSync(files.get(name).code ?? files.get(name).source).length / 1000

  /** A file of code with everything that must be there before it runs. */
  function needs(name, found = new Set()) {
    // Stops at files already found, so shared and circular imports end here.
    if (found.has(name)) return found
    found.add(name)
    const { imports, viteMetadata } = files.get(name)
    for (const css of viteMetadata.importedCss) found.add(css)
    for (const other of imports) needs(other, found)
    return found
  }

  const chunkOf = file => output.find(({ moduleIds }) => moduleIds?.some(id => id.endsWith(file))).fileName
  const start = needs(output.find(({ isEntry }) => isEntry).fileName)
  const home = needs(chunkOf('/shell/index.vue'))
  const list = needs(chunkOf('/customers/KhxxList.vue'))
  // A file in any of the `here` sets counts as loaded: one that both home and the login page need
  // adds nothing to home.
  const sum = (names, ...here) =>
    [...names].filter(name => !here.some(set => set.has(name))).reduce((kB, name) => kB + size(name), 0)

  const common = new Set([...files.keys()].filter(name => basename(name).startsWith('common-')))
  const pages = output
    .filter(({ isDynamicEntry, facadeModuleId }) => isDynamicEntry && facadeModuleId?.endsWith('.vue'))
    .map(({ fileName, name }) => ({ name, kB: sum(needs(fileName), start, home, list, common) }))
    .sort((a, b) => b.kB - a.kB)
  return { start: sum(start), home: sum(home, start), list: sum(list, start), pages }
}
