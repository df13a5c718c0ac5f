import { plainText } from './typed'

const plain = (text: string): string => plainText(text).toLowerCase()

/** Finds whatever holds all the words that somebody looks for, in any order, blanks or not. */
export function finder(wanted: string): (...texts: (string | undefined)[]) => boolean {
  const words = plain(wanted).split(/\s+/).filter(Boolean)
  return (...texts) => {
    if (!words.length) return true
    const known = texts.map((text = '') => plain(text).replace(/\s+/g, ''))
    return words.every((word) => known.some((text) => text.includes(word)))
  }
}
