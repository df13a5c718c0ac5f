import { plays } from '@/domain/draws/series'

/** More big prizes than these don't wait for the banner. */
export const MOST = 15

const SHOWN = 3000
/** In a series without end, where they come thick and fast, each that has others behind it. */
const SHOWN_SHORTLY = 1500

/** How long the banner tells of the first of so many. */
export const turnTime = (waiting: number, play: unknown): number =>
  waiting > 1 && Number(play) === plays.infinite ? SHOWN_SHORTLY : SHOWN

/** How long it tells of all of them. */
export const tellingTime = (prizes: number, play: unknown): number =>
  SHOWN + (Math.min(prizes, MOST) - 1) * turnTime(prizes, play)
