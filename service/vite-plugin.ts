import type { Server } from 'node:http'
import { runnerImport, type Plugin } from 'vite'
import { answerWith, openLiveChannel } from './http.ts'
import type { createService, Service } from './index'

const ENTRY = '/service/index.ts'

/** Brings up the local service in the workshop, on the same port as the app. */
export function localService(): Plugin {
  let service: Promise<Service> | undefined
  /** All files that it was made of: its own, and those that it shares with the app. */
  let sources: readonly string[] = []

  async function start(): Promise<Service> {
    const { module, dependencies } = await runnerImport<{ createService: typeof createService }>(ENTRY)
    sources = dependencies
    return module.createService({ busy: true })
  }
  /** Loaded at the first request, and again when its code has changed: the world then starts anew. */
  const load = () =>
    (service ??= start().catch((error) => {
      // Whatever is wrong with the code may be mended by the next request.
      service = undefined
      throw error
    }))

  return {
    name: 'local-service',
    configureServer({ middlewares, httpServer, watcher }) {
      middlewares.use(answerWith(async (request) => (await load()).fetch(request)))
      openLiveChannel(httpServer as Server | null, load)
      watcher.on('change', (file) => {
        if (sources.includes(file) || file.endsWith(ENTRY)) service = undefined
      })
    },
  }
}
