import { dirname, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const source = fileURLToPath(new URL('../src', import.meta.url))

/** Each room may use those before it. */
const rank = { kit: 0, domain: 1, store: 2, core: 3, composables: 4, components: 5, pages: 6, plugins: 6 }

const isPage = (path) => /^(pages|plugins)\/(.+\/)?[a-z][^/]*\.vue$/.test(path)
const packageOf = (path) => path.split('/').slice(0, 2).join('/')

function complaint(from, to) {
  const [room, used] = [from, to].map((path) => path.split('/')[0])
  if (!(room in rank)) return undefined
  if (!(used in rank)) return rank[room] < rank.store && !to.startsWith('siteinfo') ? `${room}/ does not use ${to}` : undefined
  if (rank[used] > rank[room]) return `${room}/ does not use ${used}/`
  if (rank[room] === rank.pages && isPage(to)) return 'A page never imports another page: they meet through routes'
  if (rank[used] === rank.pages && packageOf(from) !== packageOf(to))
    return 'What two packages share belongs into components/ or composables/'
  return undefined
}

/** Holds the line between the rooms of src/. */
export default {
  create(context) {
    const check = (node) => {
      const target = node.source?.value
      if (typeof target !== 'string' || !/^(\.|@\/)/.test(target)) return
      const from = relative(source, context.filename)
      if (from.startsWith('..') || /\.(test|visit)\.ts$/.test(from)) return
      const to = relative(
        source,
        target.startsWith('@/') ? resolve(source, target.slice(2)) : resolve(dirname(context.filename), target),
      )
      const message = complaint(from, to)
      if (message) context.report({ node, message })
    }
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check, ImportExpression: check }
  },
}
