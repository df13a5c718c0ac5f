/*
 * Sees to the packages, then lets comeUp choose where the shop's server listens.
 */
import { once } from 'node:events'
import { builtShop } from './built-app.js'
import { comeUp } from './come-up.js'
import { ready } from './ready.js'

await ready()
const { server } = await builtShop()
await comeUp((port, host) => once(server.listen(port, host), 'listening'))
