import { chromium, otherBrowsers, ready, run } from './ready.js'

await ready()
const browser = await chromium()
otherBrowsers()
await Promise.all([run('npm', ['run', 'types']), run('npm', ['run', 'lint']), run('npm', ['run', 'build'])])
await run('npx', ['vitest', 'run', ...process.argv.slice(2)], { CHROMIUM: browser })
