/** What a page may name of a price beside the total: what is bought, what bringing it costs, and what each purse gives. */
export const priceParts = ['goods', 'freight', 'points', 'beans', 'cash', 'money'] as const
export type PricePart = (typeof priceParts)[number]

/** What else it may name: who gets it and where (`addressShown`), and how something stands that is decided. */
export const shownFacts = ['address', 'state'] as const
export type ShownFact = (typeof shownFacts)[number]
