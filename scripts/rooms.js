/*
 * A lint rule that reports imports which cross the borders between folders. For each import or
 * re-export it turns the importing file and the target into paths from the root, and the first
 * folder of both decides what applies: a ranking within src/, a list of permitted rooms within
 * service/, or fixed rules between the two. The helpers return a sentence to report, or undefined
 * where the import may stay.
 */
import { dirname, relative, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))

/** Each room of the app may use those before it. */
const rank = { kit: 0, domain: 1, store: 2, core: 3, composables: 4, components: 5, pages: 6, plugins: 6 }

/**
 * Only a lower-case file name makes a page: pages/cart/cart.vue is one, pages/cart/CartRow.vue is
 * not.
 */
const isPage = (path) => /^(pages|plugins)\/(.+\/)?[a-z][^/]*\.vue$/.test(path)
const packageOf = (path) => path.split('/').slice(0, 2).join('/')

function complaintOfApp(from, to) {
  const [room, used] = [from, to].map((path) => path.split('/')[0])
  if (!(room in rank)) return undefined
  // A target outside the ranked rooms, such as a file directly in src/, is refused to kit/ and
  // domain/ alone, with siteinfo as the exception.
  if (!(used in rank)) return rank[room] < rank.store && !to.startsWith('siteinfo') ? `${room}/ does not use ${to}` : undefined
  if (rank[used] > rank[room]) return `${room}/ does not use ${used}/`
  if (rank[room] === rank.pages && isPage(to)) return 'A page never imports another page: they meet through routes'
  // The ranks are equal by now, so both files are in pages/ or plugins/. From pages/cart/a.ts,
  // pages/cart/b.ts passes and pages/order/b.ts doesn't.
  if (rank[used] === rank.pages && packageOf(from) !== packageOf(to))
    return 'What two packages share belongs into components/ or composables/'
  return undefined
}

/** What each room of the service may use. The files beside them put all of them together, and answer requests. */
const floors = {
  world: [],
  busy: ['world'],
  pictures: ['world'],
  records: ['world'],
  news: ['world', 'records'],
  web: ['world', 'pictures', 'fields', 'request-data'],
  endpoints: ['world', 'records', 'web', 'handler', 'fields', 'request-data'],
}

function complaintOfService(from, to) {
  const [room, used] = [from, to].map((path) => path.split('/')[0])
  if (!Object.hasOwn(floors, room) || used === room || floors[room].includes(used)) return undefined
  return `service/${room}/ does not use service/${used}`
}

function complaint(from, to) {
  const [house, used] = [from, to].map((path) => path.split('/')[0])
  const [inner, target] = [from, to].map((path) => path.slice(path.indexOf('/') + 1))
  if (house === 'src' && used === 'src') return complaintOfApp(inner, target)
  if (house === 'service' && used === 'service') return complaintOfService(inner, target)
  if (house === 'src' && used === 'service') return 'The app asks the service through requests'
  if (house === 'service' && used === 'src' && !/^(domain\/|kit\/|siteinfo)/.test(target))
    return `The service uses the app's domain/ and kit/, not ${target}`
  return undefined
}

/** Holds the line between the rooms of src/, and between those of service/. */
export default {
  create(context) {
    const check = (node) => {
      const target = node.source?.value
      // Exports without a source and computed import() calls have no string here, and names of
      // packages start with neither a dot nor "@/".
      if (typeof target !== 'string' || !/^(\.|@\/)/.test(target)) return
      const from = relative(root, context.filename)
      if (from.startsWith('..') || /\.(test|visit)\.ts$/.test(from)) return
      // "@/" stands for src/. In src/kit/a.ts, "../store/b" becomes src/store/b, and kit/ (0) may
      // not use store/ (2).
      const to = relative(
        root,
        target.startsWith('@/') ? resolve(root, 'src', target.slice(2)) : resolve(dirname(context.filename), target),
      )
      const message = complaint(from, to)
      if (message) context.report({ node, message })
    }
    return { ImportDeclaration: check, ExportNamedDeclaration: check, ExportAllDeclaration: check, ImportExpression: check }
  },
}
