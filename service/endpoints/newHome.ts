import type { Handlers } from '../handler'

export const newHome = {
  userNew: ({ account }) => ({ isNew: account && !account.isNew ? 0 : 1 }),
} satisfies Handlers<'newHome'>
