import { execFile } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { build, type Plugin, type Rolldown } from 'vite'
import type { DrawnPage } from '../src/opening/draw'

const root = fileURLToPath(new URL('..', import.meta.url))
const source = `${root}src/`
/** The code that stands on the screen first. */
const firstModules = ['start.ts', 'pages/home/index.vue']

async function drawFirstPage(mode: string): Promise<DrawnPage> {
  const { stdout } = await promisify(execFile)('node', ['scripts/draw-first-page.js', mode], { cwd: root })
  return JSON.parse(stdout)
}

/** The script that runs in the document. */
async function openingScript({ path, requests }: DrawnPage, mode: string): Promise<string> {
  const output = (await build({
    configFile: false,
    root,
    mode,
    logLevel: 'error',
    resolve: { alias: { '@': source } },
    define: { FIRST_PAGE: JSON.stringify({ path, requests }) },
    build: { write: false, target: 'es2022', lib: { entry: `${source}opening/open.ts`, formats: ['iife'], name: 'opening' } },
  })) as Rolldown.RolldownOutput[]
  return output[0].output[0].code
}

/** What must be there before the first page can be: its chunks, and their styles, which the document takes over from the bundle. */
function firstFiles(bundle: Rolldown.OutputBundle): { scripts: string[]; styles: string } {
  const scripts = new Set<string>()
  const styles: string[] = []
  const visit = (file: string) => {
    const chunk = bundle[file]
    if (chunk?.type !== 'chunk' || scripts.has(file)) return
    scripts.add(file)
    chunk.imports.forEach(visit)
    for (const style of chunk.viteMetadata?.importedCss ?? []) {
      styles.push(String((bundle[style] as Rolldown.OutputAsset).source))
      delete bundle[style]
    }
    chunk.viteMetadata?.importedCss.clear()
  }
  for (const chunk of Object.values(bundle))
    if (chunk.type === 'chunk' && firstModules.some((module) => chunk.moduleIds.includes(source + module))) visit(chunk.fileName)
  return { scripts: [...scripts], styles: styles.join('') }
}

/**
 * The document itself brings the frame of the entry page, drawn by the app's own components when it is built, and asks for what
 * goes into it while the code is on its way.
 */
export function opening(): Plugin {
  let drawing: Promise<[DrawnPage, string]>
  let first: ReturnType<typeof firstFiles>
  let mode: string
  return {
    name: 'opening',
    apply: 'build',
    configResolved(config) {
      mode = config.mode
    },
    buildStart() {
      drawing = drawFirstPage(mode).then(async (page) => [page, await openingScript(page, mode)])
      drawing.catch(() => {})
    },
    generateBundle: {
      order: 'pre',
      handler(_, bundle) {
        first = firstFiles(bundle)
      },
    },
    transformIndexHtml: {
      order: 'post',
      async handler() {
        const [{ frame, theme }, script] = await drawing
        const colours = Object.entries(theme).map(([name, value]) => `${name}:${value};`)
        const styles = `<style>:root{${colours.join('')}}${first.styles}</style>`
        return [
          ...first.scripts.map((file) => ({
            tag: 'link',
            attrs: { rel: 'modulepreload', crossorigin: true, href: `/${file}` },
            injectTo: 'head' as const,
          })),
          { tag: 'template', attrs: { id: 'opening' }, children: styles + frame, injectTo: 'body' },
          { tag: 'script', children: script, injectTo: 'body' },
        ]
      },
    },
  }
}
