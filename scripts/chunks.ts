import type { Rolldown } from 'vite'

type CodeSplitting = Exclude<Rolldown.OutputOptions['codeSplitting'], boolean | undefined>
type Modules = Parameters<Exclude<NonNullable<CodeSplitting['groups']>[number]['name'], string>>[1]
/** What is smaller than this, in bytes of source, travels with others that much the same pages use. */
const TOO_SMALL = 3000

/** The index of Vant names all its parts, of which a module brings only those that it asks for. */
const VANT = /\/vant\/es\/index\.mjs$/
const ASKED_OF_VANT = /import\s*\{([^}]*)\}\s*from\s*['"]vant['"]/g

function partsOfVant(index: string, code: string): string[] {
  const names = [...code.matchAll(ASKED_OF_VANT)].flatMap(([, list]) => list.split(',').map((name) => name.trim().split(' ')[0]))
  const folder = (name: string) => name.replace(/\B[A-Z]/g, '-$&').toLowerCase()
  return names.filter(Boolean).map((name) => index.replace('index.mjs', `${folder(name)}/index.mjs`))
}

/** Every module that these bring with them at once. */
function closure(roots: string[], modules: Modules): Set<string> {
  const found = new Set<string>()
  const visit = (id: string) => {
    if (found.has(id)) return
    found.add(id)
    const { importedIds = [], code } = modules.getModuleInfo(id) ?? {}
    for (const imported of importedIds) {
      if (VANT.test(imported)) partsOfVant(imported, code ?? '').forEach(visit)
      else visit(imported)
    }
  }
  roots.forEach(visit)
  return found
}

/**
 * Pages share many small parts, and to ask for each by itself takes a phone longer than to run it.
 * So the app with its entry page comes in one piece, what that page fetches a moment later in another, and what other
 * pages share in a few.
 */
export function pieces(source: string): CodeSplitting {
  let first: { app: Set<string>; late: Set<string> } | undefined
  const pieceOf = (id: string, modules: Modules): 'app' | 'late' | null => {
    if (!first) {
      const app = closure([`${source}/start.ts`, `${source}/pages/home/index.vue`], modules)
      first = { app, late: closure([`${source}/components/page-component/market-home/roll-strip.vue`], modules) }
      // A window that only draws the phone's frame does without the app.
      for (const frame of closure([`${source}/main.ts`], modules)) {
        first.app.delete(frame)
        first.late.delete(frame)
      }
    }
    return first.app.has(id) ? 'app' : first.late.has(id) ? 'late' : null
  }
  return {
    includeDependenciesRecursively: false,
    groups: [
      // Whatever of it stays outside may run before what it needs.
      { debugName: 'first', name: pieceOf, minShareCount: 1 },
      {
        debugName: 'parts',
        name: (id, modules) => (pieceOf(id, modules) ? null : 'parts'),
        minShareCount: 2,
        entriesAware: true,
        entriesAwareMergeThreshold: TOO_SMALL,
      },
    ],
  }
}
