import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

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

/** The path of a Chromium that this machine has. */
export const installedChromium = () => process.env.CHROMIUM || onPath()

const onPath = () => BROWSERS.map((name) => spawnSync('which', [name], { encoding: 'utf8' }).stdout?.trim()).find(Boolean)

/** The Chromium that tests drive: the setting CHROMIUM, one on the PATH, or else one that is fetched now. */
export async function chromium() {
  const found = installedChromium()
  if (found) return found
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) {
    console.log('Installing Chromium…')
    await run('apt-get', ['update', '-qq'])
    await run('apt-get', ['install', '-y', '-qq', 'chromium'], { DEBIAN_FRONTEND: 'noninteractive' })
    return onPath()
  }
  await run('npx', ['playwright', 'install', 'chromium'])
  const { chromium: bundled } = await import('playwright')
  return bundled.executablePath()
}
