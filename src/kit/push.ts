import { feedback } from './feedback'
import { perRun } from './run'

export interface Push {
  /** Messages for this name reach this phone from now on. */
  bindAlias(alias: string): void
  alias(): string
  createMessage(message: { title: string; content: string }): void
}

const run = perRun(() => ({ alias: '' }))

export const push: Push = {
  bindAlias: (alias) => {
    run.alias = alias
  },
  alias: () => run.alias,
  createMessage: ({ title, content }) => feedback.showToast({ title: `${title}\n${content}`, duration: 3000 }),
}
