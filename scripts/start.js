import { ready, run } from './ready.js'

await ready()
await run('node', ['node_modules/vite/bin/vite.js'])
