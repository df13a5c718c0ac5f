/** A mobile number as people type it, perhaps with a leading 0. */
export const isPhoneNumber = (text: string): boolean => /^0?1[3-9]\d{9}$/.test(text)
