import { onNewRun } from './run'
import { storage } from './storage'

/** Answers tell the second in which they were given. */
const SECOND = 1000
const AHEAD = 'SERVERS_AHEAD'

interface Known {
  /** How far the servers' clock is ahead of this phone's, in ms. */
  ahead: number
  /** As far as the answers tell, `ahead` lies between these. */
  least: number
  most: number
  /** The person was elsewhere, and may have set the phone's clock anew: no answer has told the time since. */
  isOld?: boolean
}

/** What the last run has learned holds until an answer says otherwise. */
const remembered = (): Known => ({ ahead: Number(storage.get(AHEAD)) || 0, least: -Infinity, most: Infinity })

/** What the whole window knows of the servers' clock: the document asks before the app's code is there. */
const known: Known = ((globalThis as { serversClock?: Known }).serversClock ??= remembered())
onNewRun(() => Object.assign(known, remembered(), { isOld: false }))
globalThis.document?.addEventListener('visibilitychange', () => (known.isOld = true))

/** What time it is where the answers come from. The phone's own clock may be hours or days off. */
export const serverNow = (): number => Date.now() + known.ahead

/** Not yet, where somebody has just come back to the app: until an answer tells the time, nothing is over. */
export const isTimeKnown = (): boolean => !known.isOld

/** Takes the time from an answer's `Date`, to a question that left the phone at `sentAt`. Servers at another address have to expose that header. */
export function hearTime(date: string | null, sentAt: number): void {
  const said = Date.parse(date ?? '')
  const [least, most] = [said - Date.now(), said + SECOND - sentAt]
  // Also where the phone's clock was set back meanwhile.
  if (least > most) return
  known.isOld = false
  if (Number.isNaN(said)) return
  const both = { least: Math.max(least, known.least), most: Math.min(most, known.most) }
  // Of two answers that can't both be right the later one is: the clock has been changed.
  Object.assign(known, both.least <= both.most ? both : { least, most })
  if (known.ahead >= known.least && known.ahead <= known.most) return
  known.ahead = Math.round((known.least + known.most) / 2)
  storage.set(AHEAD, known.ahead)
}
