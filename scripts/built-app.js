import { execFile } from 'node:child_process'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { preview } from 'vite'
import { root } from './ready.js'

/**
 * Builds the app into a folder of its own, and gives the folder. `env` sets what a deployment sets.
 * @param {Record<string, string>} env
 */
export async function buildApp(env = {}) {
  const folder = await mkdtemp(join(tmpdir(), 'vexo-'))
  await promisify(execFile)('node', ['node_modules/vite/bin/vite.js', 'build', '--outDir', folder, '--logLevel', 'error'], {
    cwd: root,
    env: { ...process.env, NODE_ENV: 'production', ...env },
  })
  return folder
}

/** Builds the app and serves it beside the local service on a free port. */
export async function serveBuiltApp() {
  const folder = await buildApp()
  const server = await preview({ root, logLevel: 'error', build: { outDir: folder }, preview: { port: 0, host: 'localhost' } })
  const { port } = /** @type {import('node:net').AddressInfo} */ (server.httpServer.address())
  return {
    folder,
    url: `http://localhost:${port}/`,
    async close() {
      await server.close()
      await rm(folder, { recursive: true })
    },
  }
}
