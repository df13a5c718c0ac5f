/** Whether an amount is known: 0 is one, a missing or a negative one is none. */
export const isPrice = (amount: unknown): boolean => amount !== '' && amount != null && Number(amount) >= 0
