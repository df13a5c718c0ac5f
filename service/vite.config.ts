import { defineConfig } from 'vite'

/** The local service as one file that Node runs by itself. */
export default defineConfig({
  build: { ssr: 'server.ts', target: 'node20', sourcemap: true },
})
