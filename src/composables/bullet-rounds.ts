import { reactive } from 'vue'
import { onPage } from '@/kit/page-hooks'
import { useLife } from './life'

const PAIR = 2
const PAUSE = 6000

export interface BulletRounds<Bullet> {
  danmuMsgListTemp: Bullet[]
  /** What the bullet layer has got so far. */
  danmuMsgList: Bullet[]
}

/**
 * Comments for a bullet layer, handed over two at a time while the page is in front, and again from the first when all are out.
 * `lanes` are the heights that they take in turn.
 */
export function useBulletRounds<Bullet extends { top?: string }>(load: () => Promise<Bullet[] | undefined>, lanes: string[]) {
  const life = useLife({ until: 'hide' })
  const rounds = reactive({ danmuMsgListTemp: [], danmuMsgList: [] }) as BulletRounds<Bullet>
  let visit = 0

  function handOver() {
    const { danmuMsgListTemp: all, danmuMsgList: shown } = rounds
    rounds.danmuMsgList = all.slice(0, shown.length < all.length ? shown.length + PAIR : PAIR)
  }

  onPage('show', async () => {
    const mine = ++visit
    const bullets = await load().catch(() => undefined)
    if (mine !== visit || !bullets) return
    rounds.danmuMsgListTemp = bullets.map((bullet, index) => ({ ...bullet, top: lanes[index % lanes.length] }))
    rounds.danmuMsgList = rounds.danmuMsgListTemp.slice(0, PAIR)
    life.every(PAUSE, handOver)
  })
  onPage('hide', () => {
    visit++
    rounds.danmuMsgListTemp = rounds.danmuMsgList = []
  })
  return rounds
}
