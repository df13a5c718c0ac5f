/*
 * Repeats the season tests; when one fails, run ends this process.
 */
import { ready, run } from './ready.js'

await ready()
console.log('Playing new seasons until something does not hold, or until you stop it…')
for (;;) await run('npx', ['vitest', 'run', '--project', 'rules', 'service/season'], { SEASON: 'new' })
