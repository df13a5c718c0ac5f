import { networkInterfaces } from 'node:os'

const port = Number(process.env.PORT) || 5173
const host = process.env.HOST || 'localhost'
const isForAll = ['0.0.0.0', '::'].includes(host)
const addressOf = (name) => `http://${name}:${port}/`
const address = addressOf(isForAll ? 'localhost' : host)

/** The first page that an app is asked for takes its time. */
const FIRST_PAGE = 20_000
const GLANCE = 300

async function tellWhoIsThere() {
  const page = await fetch(address, { signal: AbortSignal.timeout(FIRST_PAGE) }).then(
    (answer) => answer.text(),
    () => '',
  )
  const isApp = page.includes('<title>vexo购</title>')
  if (isApp) console.log(`The app is already running at ${address}, as it was when it started.`)
  else console.error(`Port ${port} is taken by another program. "PORT=${port + 1} npm start" uses another one.`)
  process.exit(isApp ? 0 : 1)
}

/**
 * Brings a server up where people look for it, and says where that is.
 * @param {(port: number, host: string) => Promise<unknown>} listen
 */
export async function comeUp(listen) {
  await listen(port, host).catch((failure) => {
    if (!/in use/.test(failure.message)) throw failure
    return tellWhoIsThere()
  })
  // Everything that people have lives in this process: what goes wrong with one of them ends it for nobody.
  process.on('uncaughtException', (error) => console.error(error))
  console.log(`\n  Local:   ${address}`)
  const lines = isForAll ? Object.values(networkInterfaces()).flat() : []
  for (const { family, internal, address } of lines)
    if (family === 'IPv4' && !internal) console.log(`  Network: ${addressOf(address)}`)
}

/** Between npm and this process stands a shell that passes no signal on: once it is gone, nobody wants the app any more. */
const { ppid: shell } = process
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid === shell || process.exit(), GLANCE).unref()
