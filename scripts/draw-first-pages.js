/*
 * Draws the first pages in Node through a Vite server in middleware mode and writes them, with the
 * theme's values, as one JSON object to standard output, where scripts/opening.ts parses it. The
 * browser globals are set before the app's modules load, since code may read them while loading.
 */
import { createServer } from 'vite'

/** Node can't read the styles that come with Vant's parts. */
const withoutStyles = {
  name: 'without-styles',
  enforce: 'pre',
  transform: (code) => code.replace(/import 'vant\/.*\/style'/g, ''),
}

const server = await createServer({
  mode: process.argv[2],
  logLevel: 'error',
  appType: 'custom',
  server: { middlewareMode: true, ws: false, watch: null },
  optimizeDeps: { noDiscovery: true, include: [] },
  plugins: [withoutStyles],
})

// The app takes this process for a phone.
const nothing = () => {}
const theme = {}
const documentElement = { style: { setProperty: (name, value) => (theme[name] = value) } }
Object.assign(globalThis, {
  addEventListener: nothing,
  removeEventListener: nothing,
  location: new URL('http://localhost/'),
  innerWidth: 375,
  innerHeight: 812,
  document: { addEventListener: nothing, createElement: nothing, documentElement },
})
globalThis.window = globalThis
globalThis.navigator ??= { onLine: true, userAgent: '' }

const { drawFirstPages } = await server.ssrLoadModule('/src/opening/draw.ts')
const pages = await drawFirstPages()
// Exits only in the callback, since leaving earlier could cut off output to a pipe.
process.stdout.write(JSON.stringify({ pages, theme }), () => process.exit())
