import { spawn, spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { createHash } from 'node:crypto'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))

const INSTALLED = new URL('../node_modules/.installed', import.meta.url)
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
    child.on('exit', (code) => (code ? process.exit(code) : done()))
  })
}

/** Installs the packages of the lock file where they are missing or old. */
export async function ready() {
  const wanted = createHash('sha256')
    .update(readFileSync(new URL('../package-lock.json', import.meta.url)))
    .digest('hex')
  if (existsSync(INSTALLED) && readFileSync(INSTALLED, 'utf8') === wanted) return
  console.log('Installing packages…')
  await run('npm', ['ci'])
  writeFileSync(INSTALLED, wanted)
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
