import { ready, root } from './ready.js'

// Between npm and this process stands a shell that passes no signal on: once it is gone, nobody wants the app any more.
const { ppid: shell } = process
const GLANCE = 300
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid === shell || process.exit(), GLANCE).unref()

/** The first page that an app is asked for takes its time. */
const FIRST_PAGE = 20_000

/**
 * By address people get what the app is made of, and nothing else that lies here: no tests either, since Vite would hand out whatever
 * they import, and that is the service.
 */
const fs = { allow: ['index.html', 'src', 'static', 'node_modules'], deny: ['*.test.ts', '*visit.ts'] }

/** Vite would open an editor here for whoever asks. */
const withoutEditor = {
  name: 'without-editor',
  configureServer: ({ middlewares }) => void middlewares.use('/__open-in-editor', (_, answer) => answer.writeHead(403).end()),
}

await ready()
const { createServer } = await import('vite')
// It runs in this very process: whatever ends one ends the other.
const server = await createServer({ root, server: { fs }, plugins: [withoutEditor] })
try {
  await server.listen()
  server.printUrls()
} catch (failure) {
  if (!/in use/.test(failure.message)) throw failure
  const { host, port } = server.config.server
  const address = `http://${['0.0.0.0', '::'].includes(host) ? 'localhost' : host}:${port}/`
  const page = await fetch(address, { signal: AbortSignal.timeout(FIRST_PAGE) }).then(
    (answer) => answer.text(),
    () => '',
  )
  const isApp = page.includes('<title>vexo购</title>')
  if (isApp) console.log(`The app is already running at ${address}`)
  else console.error(`Port ${port} is taken by another program. "PORT=${port + 1} npm start" uses another one.`)
  process.exit(isApp ? 0 : 1)
}
