import { builtApp } from './built-app.js'
import { chromium, otherBrowsers, ready, run } from './ready.js'

await ready()
const browser = await chromium()
otherBrowsers()
// Whatever tests the built app finds it ready.
await Promise.all([run('npm', ['run', 'types']), run('npm', ['run', 'lint']), builtApp()])
// Vue works as it does for people. Its warnings show wherever somebody runs a test by itself.
await run('npx', ['vitest', 'run', ...process.argv.slice(2)], { CHROMIUM: browser, NODE_ENV: 'production' })
