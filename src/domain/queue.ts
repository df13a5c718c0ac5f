/** How somebody stands in the queue of a box. */
export const standings = { none: -1, left: 0, turn: 1, waiting: 2 } as const
