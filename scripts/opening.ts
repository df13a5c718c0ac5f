import { execFile } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { build, type BuildOptions, type Plugin, type Rolldown } from 'vite'
import type { DrawnPage } from '../src/opening/draw'
import type { FirstPage } from '../src/opening/open'

interface Drawn {
  pages: DrawnPage[]
  theme: Record<string, string>
}

const root = fileURLToPath(new URL('..', import.meta.url))
const source = `${root}src/`

/** Vant brings its icons in the styles, where every first page would wait for them, and names another company's server beside them. */
const ICON_FONT = /src:url\([^)]*base64,([^)"]+)"?\)[^;}]*/

async function drawFirstPages(mode: string): Promise<Drawn> {
  const { stdout } = await promisify(execFile)('node', ['scripts/draw-first-pages.js', mode], { cwd: root })
  return JSON.parse(stdout)
}

/** The script that runs in the document. */
async function openingScript(mode: string, target: BuildOptions['target']): Promise<string> {
  const output = (await build({
    configFile: false,
    root,
    mode,
    logLevel: 'error',
    resolve: { alias: { '@': source } },
    build: { write: false, target, lib: { entry: `${source}opening/open.ts`, formats: ['iife'], name: 'opening' } },
  })) as Rolldown.RolldownOutput[]
  return output[0].output[0].code
}

/** The chunks that must be there before these modules can run. Each follows what it imports: its styles change those. */
function chunksOf(modules: string[], bundle: Rolldown.OutputBundle): Set<Rolldown.OutputChunk> {
  const [found, seen] = [new Set<Rolldown.OutputChunk>(), new Set<Rolldown.OutputChunk>()]
  const visit = (chunk?: Rolldown.OutputAsset | Rolldown.OutputChunk) => {
    if (chunk?.type !== 'chunk' || seen.has(chunk)) return
    seen.add(chunk)
    for (const file of chunk.imports) visit(bundle[file])
    found.add(chunk)
  }
  const holds = (chunk: Rolldown.OutputChunk) => modules.some((module) => chunk.moduleIds.includes(source + module))
  for (const chunk of Object.values(bundle)) if (chunk.type === 'chunk' && holds(chunk)) visit(chunk)
  return found
}

/** Takes the styles of these chunks out of the bundle. */
function takeStyles(chunks: Iterable<Rolldown.OutputChunk>, bundle: Rolldown.OutputBundle): string {
  let styles = ''
  for (const { viteMetadata } of chunks) {
    for (const file of viteMetadata?.importedCss ?? []) {
      styles += (bundle[file] as Rolldown.OutputAsset).source
      delete bundle[file]
    }
    viteMetadata?.importedCss.clear()
  }
  return styles
}

/**
 * The document itself brings the frames of the first pages, drawn by the app's own components when it is built, and asks for what
 * goes into them while the code is on its way.
 */
export function opening(): Plugin {
  let mode: string
  let base: string
  let target: BuildOptions['target']
  let drawing: Promise<[Drawn, string]>
  let scripts: string[][]
  let styles: string
  return {
    name: 'opening',
    apply: 'build',
    configResolved(config) {
      ;({
        mode,
        base,
        build: { target },
      } = config)
    },
    buildStart() {
      drawing = Promise.all([drawFirstPages(mode), openingScript(mode, target)])
      drawing.catch(() => {})
    },
    generateBundle: {
      order: 'pre',
      async handler(_, bundle) {
        const [{ pages }] = await drawing
        const known = new Set<Rolldown.OutputChunk>()
        scripts = pages.map(({ path }, place) => {
          const chunks = chunksOf([`${path.slice(1)}.vue`, place ? 'routes.ts' : 'start.ts'], bundle)
          const further = [...chunks].filter((chunk) => !known.has(chunk))
          further.forEach((chunk) => known.add(chunk))
          // The document names the first script itself.
          return further
            .reverse()
            .filter(({ isEntry }) => !isEntry)
            .map(({ fileName }) => base + fileName)
        })
        styles = takeStyles(known, bundle).replace(ICON_FONT, (_, font) => {
          const file = this.emitFile({ type: 'asset', name: 'icons.woff2', source: Buffer.from(font, 'base64') })
          return `src:url(${base + this.getFileName(file)})`
        })
      },
    },
    transformIndexHtml: {
      order: 'post',
      async handler() {
        const [{ pages, theme }, script] = await drawing
        const [entry, ...others] = scripts
        const colours = Object.entries(theme).map(([name, value]) => `${name}:${value};`)
        const firstPages = pages.map(({ path, requests }, place): FirstPage => ({
          path,
          requests,
          scripts: place ? others[place - 1] : [],
        }))
        return [
          ...entry.map((href) => ({
            tag: 'link',
            attrs: { rel: 'modulepreload', crossorigin: true, href },
            injectTo: 'head' as const,
          })),
          {
            tag: 'template',
            attrs: { id: 'opening' },
            children: `<style>:root{${colours.join('')}}${styles}</style>${pages.map(({ html }) => html).join('')}`,
            injectTo: 'body',
          },
          { tag: 'script', children: `{const FIRST_PAGES=${JSON.stringify(firstPages)};${script}}`, injectTo: 'body' },
        ]
      },
    },
  }
}
