import type { Push } from './shell'

/** A browser gets no messages while the app is closed. */
export const push: Push = { bindAlias() {} }
