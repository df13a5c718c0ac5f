import { playwright } from '@vitest/browser-playwright'
import { defineConfig, mergeConfig } from 'vitest/config'
import { installedChromium } from './scripts/ready.js'
import app from './vite.config.ts'

const launchOptions = { executablePath: installedChromium() }

/** `ORDER=5 npm test` runs files and tests in another order, which is the same for each number. */
const order = process.env.ORDER

/** Rules are tested in Node (*.test.ts), screens in Chromium (*.visit.ts), the built app from outside (*.e2e.ts). */
export default mergeConfig(
  app,
  defineConfig({
    test: {
      sequence: order ? { shuffle: true, seed: Number(order) } : {},
      projects: [
        {
          extends: true,
          test: { name: 'rules', environment: 'node', include: ['{src,service,scripts}/**/*.test.ts'], testTimeout: 240_000 },
        },
        {
          extends: true,
          test: { name: 'app', environment: 'node', include: ['tests/**/*.e2e.ts'], testTimeout: 60_000, hookTimeout: 240_000 },
        },
        {
          extends: true,
          test: {
            name: 'screens',
            include: ['{src,tests}/**/*.visit.ts'],
            // The app's modules load once and serve all visits; each visit begins a new run of the app.
            isolate: false,
            maxWorkers: 4,
            sequence: { groupOrder: 1 },
            setupFiles: ['tests/end-visits.ts'],
            testTimeout: 60_000,
            browser: {
              enabled: true,
              headless: true,
              // Far from the shop, whose time the app keeps all the same.
              provider: playwright({
                launchOptions,
                contextOptions: { viewport: { width: 420, height: 900 }, timezoneId: 'America/New_York' },
              }),
              screenshotFailures: false,
              instances: [{ browser: 'chromium', viewport: { width: 375, height: 812 } }],
            },
          },
        },
      ],
    },
  }),
)
