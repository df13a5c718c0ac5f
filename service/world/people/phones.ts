import { sealed } from '../secrets'

/**
 * Which phones people use. Whoever guesses at somebody's number spends what strange phones can try there; a phone with which
 * its owner has been here has tries of its own, so that no stranger keeps them out.
 */
export function createPhones() {
  const used = new Set<string>()
  const nameOf = (mobile: string, phone: string) => sealed(`${mobile} ${phone}`)

  return {
    nameOf,
    /** The owner of the number holds this phone in their hand. */
    trust(mobile: string, phone: string): void {
      if (mobile && phone) used.add(nameOf(mobile, phone))
    },
    isOwn: (mobile: string, phone: string): boolean => used.has(nameOf(mobile, phone)),
    /** Where the tries of a phone for a number are counted. */
    counterOf: (mobile: string, phone: string): string =>
      used.has(nameOf(mobile, phone)) ? nameOf(mobile, phone) : sealed(mobile),
  }
}

export type Phones = ReturnType<typeof createPhones>
