import { feedback } from './feedback'

export interface Push {
  /** Messages for this name reach this phone from now on. */
  bindAlias(alias: string): void
  alias(): string
  createMessage(message: { title: string; content: string }): void
}

let bound = ''

export const push: Push = {
  bindAlias: (alias) => {
    bound = alias
  },
  alias: () => bound,
  createMessage: ({ title, content }) => feedback.showToast({ title: `${title}\n${content}`, duration: 3000 }),
}
