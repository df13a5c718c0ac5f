import { comeUp } from './come-up.js'
import { ready, root } from './ready.js'

/**
 * By address come the files that the app is made of, and nothing else that lies here: no tests either, since Vite would hand out
 * whatever they import, and that is the service.
 */
const fs = { allow: ['index.html', 'src', 'static', 'node_modules'], deny: ['*.test.ts', '*visit.ts'] }

/** Vite would open an editor here for whoever asks. */
const withoutEditor = {
  name: 'without-editor',
  configureServer: ({ middlewares }) => void middlewares.use('/__open-in-editor', (_, answer) => answer.writeHead(403).end()),
}

await ready()
const { createServer } = await import('vite')
await comeUp(async (port, host) => {
  const server = await createServer({ root, server: { port, host, strictPort: true, fs }, plugins: [withoutEditor] })
  await server.listen()
})
