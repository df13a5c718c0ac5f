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
 * So the app with its entry page comes in one piece, and what other pages share in a few.
 */
export function pieces(source: string): CodeSplitting {
  let app: Set<string> | undefined
  const isApp = (id: string, modules: Modules) => {
    if (!app) {
      app = closure([`${source}/start.ts`, `${source}/pages/home/index.vue`], modules)
      // A window that only draws the phone's frame does without the app.
      for (const first of closure([`${source}/main.ts`], modules)) app.delete(first)
    }
    return app.has(id)
  }
  return {
    minShareCount: 2,
    includeDependenciesRecursively: false,
    groups: [
      { debugName: 'app', name: (id, modules) => (isApp(id, modules) ? 'app' : null) },
      {
        debugName: 'parts',
        name: (id, modules) => (isApp(id, modules) ? null : 'parts'),
        entriesAware: true,
        entriesAwareMergeThreshold: TOO_SMALL,
      },
    ],
  }
}
