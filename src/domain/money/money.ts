/** Whether an amount is known: 0 is one, a missing or a negative one is none. */
export const isPrice = (amount: unknown): boolean => amount !== '' && amount != null && Number(amount) >= 0

/** Amounts are added and compared in whole cents, which are also points: 100 points pay 1 yuan. */
export const toCents = (yuan: number | string): number => Math.round(Number(yuan) * 100)

/** What somebody types as an amount ends with whole cents. */
export const typedAmount = (text: string): string => text.replace(/(\.\d\d).+/, '$1')

/** 1299 is "12.99". */
export const inYuan = (cents: number): string => (cents / 100).toFixed(2)
