/*
 * Answers with the world's settings as they stand and with the runtime version of the app.
 */
import { appIdentity } from '../../src/siteinfo'
import type { Handlers } from '../handler'

export const new_integral = {
  config: ({ world }) => world.settings,
  version: () => ({ version: appIdentity.runtimeVersion }),
} satisfies Handlers<'new_integral'>
