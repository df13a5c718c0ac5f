/** How an offer of points for 岚豆 stands, as the tabs of its page are numbered. */
export const tradeStates = { open: 0, done: 1, refused: 2 } as const
