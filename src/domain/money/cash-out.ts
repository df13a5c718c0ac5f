/** How far it has come that somebody wants money for their beans. */
export const cashOutStates = { asked: 0, agreed: 1, paid: 2, refused: 3 } as const
export type CashOutState = (typeof cashOutStates)[keyof typeof cashOutStates]
