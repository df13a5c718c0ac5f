import type { Plugin, Rolldown } from 'vite'

type CodeSplitting = Exclude<Rolldown.OutputOptions['codeSplitting'], boolean | undefined>

/** What is smaller than this, in bytes of source, travels with others that much the same pages use. */
const TOO_SMALL = 3000

/**
 * Pages share many small parts, and to ask for each by itself takes a phone longer than to run it.
 * So the app with its entry page comes in one piece, what that page fetches a moment later in another, and what other
 * pages share in a few. Each brings all that it imports, unless a piece above it has that already.
 */
export const pieces: CodeSplitting = {
  groups: [
    // A window that only draws the phone's frame does without the app.
    { name: 'frame', tags: ['$initial'], priority: 3 },
    { name: 'app', test: /\/src\/(start\.ts|pages\/home\/index\.vue)$/, priority: 2 },
    { name: 'late', test: /\/market-home\/roll-strip\.vue$/, priority: 1 },
    { name: 'parts', minShareCount: 2, entriesAware: true, entriesAwareMergeThreshold: TOO_SMALL },
  ],
}

/** Scripts that import each other can't all run first: what one of them needs isn't there yet, and nothing says so. */
export const noCircles: Plugin = {
  name: 'no-circles',
  apply: 'build',
  generateBundle(_, bundle) {
    const safe = new Set<string>()
    const follow = (file: string, way: string[]) => {
      const chunk = bundle[file]
      if (chunk?.type !== 'chunk' || safe.has(file)) return
      if (way.includes(file)) {
        const circle = way.slice(way.indexOf(file)).map((name) => (bundle[name] as Rolldown.OutputChunk).moduleIds.at(-1))
        this.error(`These come in scripts that import each other, see scripts/chunks.ts:\n  ${circle.join('\n  ')}`)
      }
      for (const imported of chunk.imports) follow(imported, [...way, file])
      safe.add(file)
    }
    for (const file of Object.keys(bundle)) follow(file, [])
  },
}
