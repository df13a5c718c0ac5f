/** A mobile number as people type it, perhaps with a leading 0. */
export const isPhoneNumber = (text: string): boolean => /^0?1[3-9]\d{9}$/.test(text)

/** "138****0001", as a page shows a number that others may see. */
export const maskPhone = (mobile = ''): string => (mobile.length < 7 ? mobile : `${mobile.slice(0, 3)}****${mobile.slice(-4)}`)
