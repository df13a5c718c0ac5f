/*
 * Tests which settings a release accepts, mostly by calling faultsOf with a small set of settings
 * and reading its messages. Those come in the order of the table in release.ts, so the rows that
 * match only the first fault depend on that order. The last test runs a real build in a child
 * process, since that refusal comes from the plugin.
 */
import { execFile } from 'node:child_process'
import { promisify } from 'node:util'
import { expect, test } from 'vitest'
import { faultsOf } from './release'

const root = 'https://api.example.com/web/index.php?_mall_id=1'

test.each([
  ['the local shop needs none', {}, undefined],
  [
    'an address without its ending',
    { VITE_API_ROOT: 'https://api.example.com/' },
    /^VITE_API_ROOT is "https:\/\/api.*form: .*\?_mall_id=1/,
  ],
  [
    'one without its scheme',
    { VITE_API_ROOT: root, VITE_API_ROOT_NEW: 'api.example.com/' },
    /^VITE_API_ROOT_NEW is "api.*https:/,
  ],
  ['a folder without its slash', { VITE_API_ROOT: root, VITE_API_ROOT_NEW: '/api' }, /^VITE_API_ROOT_NEW is "\/api"/],
  ["one that the app's own host passes on", { VITE_API_ROOT: root, VITE_API_ROOT_NEW: '/api/' }, /^VITE_IMAGE_HOST is missing/],
])('settings: %s', (_, settings, first) => {
  const faults = faultsOf(settings)
  if (first) expect(faults[0]).toMatch(first)
  else expect(faults).toEqual([])
})

test('who has nothing at a partner says so; who says nothing is asked', () => {
  const faults = faultsOf({ VITE_API_ROOT: root, VITE_WECHAT_APP_ID: '' }).join()
  expect(faults).toContain('VITE_ALI_AUTH_APPID is missing')
  expect(faults).not.toContain('WECHAT')
})

test('a mode that has no settings builds nothing', async () => {
  // The mode is not "release", and the awaited ".env.release" stands only in the plugin's message
  // for a build without VITE_API_ROOT. execFile rejects on a failing exit code, with the error
  // output in its message.
  const built = promisify(execFile)('node', ['node_modules/vite/bin/vite.js', 'build', '--mode', 'relaese'])
  await expect(built).rejects.toThrow('.env.release')
})
