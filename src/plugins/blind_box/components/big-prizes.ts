/** How long the banner tells of a big prize, and of each one that has others behind it. */
export const SHOWN = 3000
export const SHOWN_SHORTLY = 1500
/** More big prizes than these don't wait for the banner. */
export const MOST = 15

/** How long the banner tells of so many of them. */
export const tellingTime = (prizes: number): number => SHOWN + (Math.min(prizes, MOST) - 1) * SHOWN_SHORTLY
