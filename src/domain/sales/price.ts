/** What a page may name of a price beside the total: what is bought, what bringing it costs, and what each purse gives. */
export const priceParts = ['goods', 'freight', 'points', 'beans', 'cash', 'money'] as const
export type PricePart = (typeof priceParts)[number]
