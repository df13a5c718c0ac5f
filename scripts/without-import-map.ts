import { createHash } from 'node:crypto'
import { basename } from 'node:path'
import type { Plugin, Rolldown } from 'vite'

/** Ends the document. As soon as it has been read the usual scripts look for a place to start in; on these phones they find none. */
const startWith = (script: string) => `<script>{
  const app = document.getElementById('app')
  if (app && !HTMLScriptElement.supports?.('importmap')) {
    app.id = ''
    addEventListener('DOMContentLoaded', () => {
      app.id = 'app'
      document.head.append(Object.assign(document.createElement('script'), { type: 'module', src: '${script}' }))
    })
  }
}</script>`

/**
 * Scripts find each other by a map, so that a change renames only what has changed. Phones before iOS 16.4 don't know such maps: for
 * them all scripts are there a second time, and ask for each other by their names. Those change with the map.
 */
export function withoutImportMap(): Plugin {
  let base: string
  return {
    name: 'without-import-map',
    apply: 'build',
    configResolved(config) {
      ;({ base } = config)
    },
    generateBundle: {
      order: 'post',
      handler(_, bundle) {
        const map = String((bundle['importmap.json'] as Rolldown.OutputAsset).source)
        const document = bundle['index.html'] as Rolldown.OutputAsset
        const version = createHash('sha256').update(map).digest('hex').slice(0, 8)
        const scripts = Object.values(bundle).filter((file) => file.type === 'chunk')
        const names = new Map(scripts.map(({ fileName }) => [basename(fileName), basename(fileName, '.js') + `-${version}.js`]))
        for (const [asked, meant] of Object.entries<string>(JSON.parse(map).imports))
          names.set(basename(asked), names.get(basename(meant)) ?? basename(meant))
        const rename = (text: string) => text.replace(/[\w-]+\.(js|css)\b/g, (name) => names.get(name) ?? name)
        for (const { fileName, code } of scripts)
          this.emitFile({ type: 'asset', fileName: rename(fileName), source: rename(code) })
        const { fileName: entry } = scripts.find(({ isEntry }) => isEntry)!
        document.source = String(document.source).replace('</body>', () => `${startWith(base + rename(entry))}\n  </body>`)
      },
    },
  }
}
