import { ready, run } from './ready.js'

await ready()
console.log('Playing until something does not hold, or until you stop it…')
await run('npx', ['vitest', 'run', '--project', 'rules', 'service/season'], { SEASON: 'endless' })
