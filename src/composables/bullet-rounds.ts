import { reactive } from 'vue'
import { useLife } from '@/composables/page/life'
import { useShown } from '@/composables/page/shown'
import { untilThere } from '@/core/asking/until-there'
import { onPage } from '@/kit/page-hooks'

/** As long as a comment needs to cross the phone. */
const FLIGHT = 10_000
/** From the last comment of a round to the first of the next one: the same win is never told twice at once. */
const REST = 2 * FLIGHT

export interface BulletRounds<Bullet> {
  danmuMsgListTemp: Bullet[]
  /** What the bullet layer has got so far. */
  danmuMsgList: Bullet[]
}

export interface RoundOptions {
  /** The heights that they take in turn. */
  lanes?: string[]
  atOnce?: number
  /** In milliseconds. */
  pause?: number
}

/** Comments for a bullet layer, handed over a few at a time while the page is in front, in rounds with a rest between them. */
export function useBulletRounds<Bullet extends { top?: string }>(
  load: () => Promise<Bullet[] | undefined>,
  { lanes = [''], atOnce = 1, pause = 1000 }: RoundOptions = {},
) {
  const life = useLife({ until: 'hide' })
  const screen = useShown()
  const bullets = reactive({ danmuMsgListTemp: [], danmuMsgList: [] }) as BulletRounds<Bullet>
  /** Of this round. */
  let out = 0
  /** How many turns nothing is handed over. */
  let resting = 0
  /** What comes once something else has told of its news. */
  let waiting: Bullet[] | undefined
  let latest = 0
  let stop = () => {}

  const rest = (ms: number) => (resting = Math.ceil(ms / pause) - 1)

  function handOver(): void {
    const all = bullets.danmuMsgListTemp
    if (resting > 0) return void resting--
    if (!all.length) return
    out = Math.min((out < all.length ? out : 0) + atOnce, all.length)
    bullets.danmuMsgList = all.slice(0, out)
    if (out === all.length) rest(REST)
  }

  function begin(list: Bullet[]): void {
    bullets.danmuMsgListTemp = list.map((bullet, index) => ({ ...bullet, top: lanes[index % lanes.length] }))
    out = 0
    stop()
    if (!resting) handOver()
    stop = life.every(pause, handOver)
  }

  onPage('hide', () => {
    latest++
    resting = 0
    waiting = undefined
    bullets.danmuMsgListTemp = bullets.danmuMsgList = []
  })

  return {
    bullets,
    /** Asks for the comments, and begins with them once those before have flown by. */
    async ask(): Promise<void> {
      const mine = ++latest
      const list = await untilThere(load).catch(() => undefined)
      if (mine !== latest || !list || !screen.isShown()) return
      if (waiting) return void (waiting = list)
      if (bullets.danmuMsgList.length) rest(FLIGHT)
      begin(list)
    },
    /** Something else tells of these first; after so many milliseconds they are the first comments. */
    tellLater(list: Bullet[], ms: number): void {
      bullets.danmuMsgList = []
      waiting = [...list, ...(waiting ?? bullets.danmuMsgListTemp)]
      stop()
      stop = life.after(ms, () => {
        const next = waiting ?? []
        waiting = undefined
        resting = 0
        begin(next)
      })
    },
  }
}

/** Comments that cross the top of a home, two at a time, each time the page shows. */
export function useHomeBullets<Bullet extends { top?: string }>(load: () => Promise<Bullet[] | undefined>) {
  const { bullets, ask } = useBulletRounds(load, { lanes: ['48rpx', '0rpx'], atOnce: 2, pause: 6000 })
  onPage('show', ask)
  return bullets
}
