/*
 * The stubbed geolocation never calls back, so only the timer in `position` can settle it.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { device } from './device'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('whoever leaves the question for their place open has refused it after five seconds', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: () => {} } })
  const position = device.position().catch(() => 'refused')
  await vi.advanceTimersByTimeAsync(5000)
  // A promise still pending loses to the plain 'open', so the test fails instead of hanging.
  expect(await Promise.race([position, 'open'])).toBe('refused')
})
