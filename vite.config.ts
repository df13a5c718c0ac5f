import vue from '@vitejs/plugin-vue'
import { fileURLToPath } from 'node:url'
import { defineConfig, type Plugin } from 'vite'
import { noCircles, pieces } from './scripts/chunks.ts'
import { opening } from './scripts/opening.ts'
import { phoneUnits } from './scripts/phone-units.ts'
import { release } from './scripts/release.ts'
import { withoutImportMap } from './scripts/without-import-map.ts'
import { localService } from './service/vite-plugin.ts'

const source = fileURLToPath(new URL('./src', import.meta.url))

/** Vuex can't tell by itself that a built app has no use for its developer tools. */
const leaveOutStoreTools: Plugin = {
  name: 'leave-out-store-tools',
  apply: 'build',
  transform: (code, id) => (id.includes('/vuex/') ? code.replace('if (useDevtools)', 'if (false)') : undefined),
}

export default defineConfig({
  plugins: [vue(), localService(), leaveOutStoreTools, noCircles, opening(), withoutImportMap(), release()],
  resolve: { alias: { '@': source } },
  // What the local shop shows, and a page to try payments from. No release has them.
  publicDir: 'static',
  css: { postcss: { plugins: [phoneUnits()] } },
  // Everything is known from the start, so that no page finds a package that still has to be prepared.
  optimizeDeps: { entries: ['index.html', 'src/**/*.vue', 'src/**/*.ts'] },
  build: {
    copyPublicDir: false,
    // iOS 16 and Chrome 105; to whoever has an older phone index.html says so.
    target: ['safari16', 'chrome105'],
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 900,
    reportCompressedSize: false,
    // Everybody asks for what changes with each release by a name that stays, so that it renames nobody else.
    chunkImportMap: true,
    license: { fileName: 'licences.md' },
    rolldownOptions: {
      experimental: { chunkImportMap: { include: ['app', 'late', 'routes'] } },
      output: {
        codeSplitting: pieces,
        hashCharacters: 'base36',
        chunkFileNames: 'assets/[hash].js',
        assetFileNames: 'assets/[hash][extname]',
      },
    },
  },
})
