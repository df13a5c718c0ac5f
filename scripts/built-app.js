import { execFile } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs'
import { mkdir, mkdtemp, rename, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { promisify } from 'node:util'
import { gzipSync } from 'node:zlib'
import { root } from './ready.js'

/** Here the service finds its packages. */
const builds = join(root, 'node_modules/.cache/builds')
const SOURCES = /^(index\.html|package(-lock)?\.json|vite\.config\.ts|\.env.*|scripts|service|src)$/
const TESTS = /\.(test|visit)\.ts$/
const HOUR = 3_600_000

/**
 * A name for all that a build is made of, by content: files come and go with other dates when somebody changes the branch.
 * @param {Record<string, string | undefined>} env
 */
function nameOf(env) {
  const settings = Object.entries(env).filter(([name]) => name.startsWith('VITE_'))
  const hash = createHash('sha256').update(JSON.stringify(settings.sort()))
  const read = (path) => {
    if (TESTS.test(path)) return
    if (statSync(path).isDirectory()) for (const name of readdirSync(path).sort()) read(join(path, name))
    else hash.update(path).update(readFileSync(path))
  }
  for (const name of readdirSync(root).sort()) if (SOURCES.test(name)) read(join(root, name))
  return hash.digest('hex').slice(0, 16)
}

async function build(env) {
  await mkdir(builds, { recursive: true })
  for (const name of readdirSync(builds)) {
    const old = join(builds, name)
    if (Date.now() - statSync(old).mtimeMs > HOUR) await rm(old, { recursive: true, force: true })
  }
  const folder = await mkdtemp(join(builds, 'new-'))
  const vite = (...options) =>
    promisify(execFile)(
      'node',
      ['node_modules/vite/bin/vite.js', 'build', ...options, '--emptyOutDir', '--bypass-lock', '--logLevel', 'error'],
      {
        cwd: root,
        env: { ...env, NODE_ENV: 'production' },
      },
    )
  await Promise.all([vite('--outDir', join(folder, 'app')), vite('service', '--outDir', join(folder, 'service'))])
  return folder
}

/** The folder where app and service lie as their sources are now. They are built where that hasn't been done yet. */
export async function builtApp(env = process.env) {
  const name = nameOf(env)
  const folder = join(builds, name)
  if (existsSync(folder)) return folder
  console.log('Building the app…')
  const made = await build(env)
  // Somebody is still writing.
  if (nameOf(env) !== name) return builtApp(env)
  // Another start may have been quicker.
  await rename(made, folder).catch(() => rm(made, { recursive: true }))
  return folder
}

/**
 * The server that people get: the built app beside the local service. `env` sets what a deployment sets.
 * @param {Record<string, string>} env
 * @returns {Promise<{ folder: string, server: import('node:http').Server }>}
 */
export async function builtShop(env = {}) {
  const folder = await builtApp({ ...process.env, ...env })
  process.setSourceMapsEnabled(true)
  const { createShop } = await import(pathToFileURL(join(folder, 'service/server.js')).href)
  const app = join(folder, 'app')
  return { folder: app, server: createShop(app, join(root, 'static')) }
}

/**
 * The same on a free port.
 * @param {Record<string, string>} env
 */
export async function serveBuiltApp(env = {}) {
  const { folder, server } = await builtShop(env)
  await once(server.listen(0, 'localhost'), 'listening')
  const { port } = /** @type {import('node:net').AddressInfo} */ (server.address())
  return {
    folder,
    url: `http://localhost:${port}/`,
    /**
     * The gzipped bytes of all scripts that a window has fetched.
     * @param {import('playwright').Page} page
     */
    async scriptWeight(page) {
      const fetched = await page.evaluate(() =>
        performance.getEntriesByType('resource').map((entry) => new URL(entry.name).pathname),
      )
      const scripts = [...new Set(fetched)].filter((path) => path.endsWith('.js'))
      return scripts.reduce((sum, path) => sum + gzipSync(readFileSync(join(folder, path))).length, 0)
    },
    close() {
      server.closeAllConnections()
      server.close()
    },
  }
}
