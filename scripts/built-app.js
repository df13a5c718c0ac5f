import { execFile } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { gzipSync } from 'node:zlib'
import { preview } from 'vite'
import { root } from './ready.js'

/**
 * Builds the app into a folder of its own, and gives the folder. `env` sets what a deployment sets.
 * @param {Record<string, string>} env
 */
async function buildApp(env = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'vexo-'))
  await promisify(execFile)('node', ['node_modules/vite/bin/vite.js', 'build', '--outDir', folder, '--logLevel', 'error'], {
    cwd: root,
    env: { ...process.env, NODE_ENV: 'production', ...env },
  })
  return folder
}

/**
 * Builds the app and serves it beside the local service on a free port.
 * @param {Record<string, string>} env
 */
export async function serveBuiltApp(env = {}) {
  const folder = await buildApp(env)
  const server = await preview({ root, logLevel: 'error', build: { outDir: folder }, preview: { port: 0, host: 'localhost' } })
  const { port } = /** @type {import('node:net').AddressInfo} */ (server.httpServer.address())
  const url = `http://localhost:${port}/`
  // The service starts with its first request; nobody shall wait for that.
  await fetch(`${url}img/empty/box.png`)
  return {
    folder,
    url,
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
    async close() {
      await server.close()
      await rm(folder, { recursive: true })
    },
  }
}
