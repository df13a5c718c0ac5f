import { spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { brotliDecompressSync } from 'node:zlib'

export const root = fileURLToPath(new URL('..', import.meta.url))

const BROWSERS = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable']

/** Runs a command with this terminal; a failing command ends this one the same way. */
export function run(command, args, env = {}) {
  return new Promise((done) => {
    const child = spawn(command, args, {
      cwd: root,
      stdio: 'inherit',
      env: { ...process.env, ...env },
      shell: process.platform === 'win32',
    })
    child.on('exit', (code) => (code === 0 ? done() : process.exit(code ?? 1)))
  })
}

const packagesOf = (file) => JSON.parse(readFileSync(new URL(`../${file}`, import.meta.url), 'utf8')).packages

/** Whether the packages that npm has put here are those of the lock file. */
function installed() {
  if (!existsSync(new URL('../node_modules/.package-lock.json', import.meta.url))) return false
  const here = packagesOf('node_modules/.package-lock.json')
  return Object.entries(packagesOf('package-lock.json')).every(
    ([path, { integrity, optional, devOptional }]) =>
      !path || (here[path] ? here[path].integrity === integrity : optional || devOptional),
  )
}

/** Installs packages where they are missing or old. */
export async function ready() {
  if (installed()) return
  console.log('Installing packages…')
  await run('npm', ['ci'])
}

const onPath = (...names) => names.map((name) => spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()).find(Boolean)

/** The path of a Chromium that this machine has. */
export const installedChromium = () => process.env.CHROMIUM || onPath(...BROWSERS)

const isOwnDebian = () => process.getuid?.() === 0 && existsSync('/etc/debian_version')

/** The Chromium that tests drive: the setting CHROMIUM, one on the PATH, or else one that is fetched now. */
export async function chromium() {
  const found = installedChromium()
  if (found) return found
  if (isOwnDebian()) {
    console.log('Installing Chromium…')
    await run('apt-get', ['update', '-qq'])
    await run('apt-get', ['install', '-y', '-qq', 'chromium'], { DEBIAN_FRONTEND: 'noninteractive' })
    return installedChromium()
  }
  await run('npx', ['playwright', 'install', 'chromium'])
  const { chromium: bundled } = await import('playwright')
  return bundled.executablePath()
}

/** What drives the browser of iPhones: on a Mac its own, elsewhere the same engine, which wants a screen. */
export const webkitDriver = () =>
  process.platform === 'darwin' ? onPath('safaridriver') : onPath('Xvfb') && onPath('WebKitWebDriver')

function bringWebkit() {
  if (!isOwnDebian()) return
  const terminal = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  spawnSync('apt-get', ['update', '-qq'], terminal)
  spawnSync('apt-get', ['install', '-y', '-qq', '--no-install-recommends', 'webkit2gtk-driver', 'xvfb'], terminal)
}

/** One of the oldest browsers that the app is built for. It is large and only tests need it, so it is no package of ours. */
const OLD = {
  name: '@sparticuz/chromium@106.0.2',
  sha512: 'YDbwmfyzLi2WqVjAONPjxlCxAfLPjx4TE7KdDNOyITDGx6KAktgpZ9qab77ZRU/6mmCwSdg+QO+OGQTXOEY/RA==',
  folder: join(root, 'node_modules/.cache/old-chromium'),
}

export const oldChromium = () => [join(OLD.folder, 'chromium')].find(existsSync)

function bringOldChromium() {
  if (process.platform !== 'linux' || process.arch !== 'x64') return
  mkdirSync(OLD.folder, { recursive: true })
  const here = { cwd: OLD.folder, encoding: 'utf8' }
  const archive = spawnSync('npm', ['pack', '--silent', OLD.name], here).stdout.trim()
  if (!archive) return
  const digest = createHash('sha512').update(readFileSync(join(OLD.folder, archive)))
  if (digest.digest('base64') !== OLD.sha512) throw new Error(`${OLD.name} is not what it was`)
  const packed = 'package/bin/chromium.br'
  spawnSync('tar', ['xzf', archive, packed], here)
  writeFileSync(join(OLD.folder, 'new'), brotliDecompressSync(readFileSync(join(OLD.folder, packed))), { mode: 0o755 })
  renameSync(join(OLD.folder, 'new'), join(OLD.folder, 'chromium'))
  for (const rest of [archive, 'package']) rmSync(join(OLD.folder, rest), { recursive: true })
}

/** Brings the browsers of other phones. Where one can't be had its tests are left out, but never in CI. */
export function otherBrowsers() {
  for (const [name, find, bring] of [
    ['WebKit', webkitDriver, bringWebkit],
    ['a Chromium of 2022', oldChromium, bringOldChromium],
  ]) {
    if (find()) continue
    console.log(`Installing ${name}…`)
    bring()
    if (!find()) console.warn(`This machine can't have ${name}: its tests are left out.`)
  }
}
