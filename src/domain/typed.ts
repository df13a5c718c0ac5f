/** A text without the signs that nobody sees, in letters and blanks of one width: so it is copied, and typed on some keyboards. */
export const plainText = (text: string): string => text.normalize('NFKC').replace(/\p{Cf}/gu, '')

/** A number as it is meant, however people, contacts and cards divide it: "6225 8801-2345". */
export const numberIn = (text: string): string => plainText(text).replace(/[\s.()\p{Pd}]/gu, '')

/** A mobile number as it is meant: "+86 138 0000 0001", or with the leading 0 of former days. */
export const mobileIn = (text: string): string => numberIn(text).replace(/^(\+?86|0086|0)(?=1[3-9]\d{9}$)/, '')

/** A code in its letters and digits alone: some leave the hyphens out, and others can't find them. */
export const codeIn = (text: string): string =>
  plainText(text)
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')

/** A person's name: its parts are joined by one dot, whichever of them the keyboard had. */
export const nameIn = (text: string): string =>
  plainText(text)
    .replace(/(\p{L})\s*[.•‧∙・]\s*(?=\p{L})/gu, '$1·')
    .trim()

/** How long people say that a text is: an emoji is one sign of it. */
export const lengthOf = (text: string): number => Array.from(text).length

/** The highest count that somebody may type: longer ones don't fit their fields, and nobody means them. */
export const MOST_TYPED = 99_999
