import { plainText } from './typed'

const plain = (text: string): string => plainText(text).toLowerCase()

/** Finds whatever holds all the words that somebody looks for, in any order, blanks or not. */
export function finder(wanted: string): (...texts: (string | undefined)[]) => boolean {
  const words = plain(wanted).split(/\s+/).filter(Boolean)
  return (...texts) => {
    if (!words.length) return true
    // Thousands of records are looked through: their texts are made plain together, with a sign between them that is in no word.
    const known = plain(texts.join('\0')).replace(/\s+/g, '')
    return words.every((word) => known.includes(word))
  }
}
