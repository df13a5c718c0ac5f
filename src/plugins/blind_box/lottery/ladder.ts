import { computed, reactive, watch } from 'vue'
import type { Draw } from '@/composables/draw'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { codes } from '@/domain/api-response'

export interface Level {
  level: number
  name: string
  cover_pic: string
  cost_price: string
}

interface Progress {
  currentLevel: number
  /** 0 at the top. */
  nextLevel: number
  currentHits: number
  nextLevelHits: number
}

interface Person {
  avatar?: string
  nickname?: string
  biggerName?: string
}

interface LadderRecord {
  progress?: Progress
  currentBiggerObtainUserInfo?: unknown
  currentRevelersUserInfo?: unknown
}

const FRAME = 16
/** Percent that the number climbs in a frame. */
const CLIMB = 0.6
const FILL = 800
const NEW_LEVEL = 300
const NEW_WINNER = 1000
const NEW_REVELLER = 1500

const isPerson = (value: unknown): value is Person => Boolean(value) && typeof value === 'object' && !Array.isArray(value)

const percent = ({ currentHits, nextLevelHits }: Progress): number =>
  nextLevelHits ? Math.min(100, +((currentHits / nextLevelHits) * 100).toFixed(1)) : 100

/** The big prize that grows with every draw that misses it: its levels, how far it is, who won the last one and who celebrates. */
export function useLadder(draw: Draw) {
  const life = useLife()
  const state = reactive({
    biggerKinds: [] as Level[],
    biggerProgress: { currentLevel: 0, nextLevel: 0, currentHits: 0, nextLevelHits: 0 } as Progress,
    /** The number that is shown climbs to where the bar already is. */
    currentProgress: 0,
    currentProgressWidth: 0,
    currentBiggerObtainUserInfo: {} as Person,
    currentRevelersUserInfo: {} as Person,
    /** The level has just changed; so has the winner; so has the reveller. */
    processLevelDisplay: false,
    biggerAvatar: false,
    showRevelersAnimation: false,
  })
  /** Where the prize stands once the full bar has been seen. */
  let risen: Progress | undefined
  let stopClimbing = () => {}
  let latest = 0

  const flash = (flag: 'processLevelDisplay' | 'biggerAvatar' | 'showRevelersAnimation', ms: number) => {
    state[flag] = true
    life.after(ms, () => (state[flag] = false))
  }

  function climb(): void {
    stopClimbing()
    stopClimbing = life.every(FRAME, () => {
      const target = percent(state.biggerProgress)
      state.currentProgress = Math.min(target, +(state.currentProgress + CLIMB).toFixed(1))
      if (state.currentProgress === target) stopClimbing()
    })
  }

  function show(progress: Progress, atOnce = false): void {
    state.biggerProgress = progress
    state.currentProgressWidth = percent(progress)
    if (atOnce) state.currentProgress = percent(progress)
    else climb()
  }

  /** Another level: the bar fills up, empties, and grows to where the new level is; at the top it stays full. The box holds another prize now. */
  function rise(progress: Progress): void {
    const isRising = Boolean(risen)
    risen = progress.nextLevelHits ? progress : undefined
    if (!risen) show(progress, true)
    if (isRising) return
    stopClimbing()
    flash('processLevelDisplay', NEW_LEVEL)
    state.currentProgress = state.currentProgressWidth = 100
    void draw.renew()
    life.after(FILL, () => {
      if (!risen) return
      state.currentProgress = state.currentProgressWidth = 0
      state.biggerProgress = risen
      life.after(FILL, () => {
        if (risen) show(risen)
        risen = undefined
      })
    })
  }

  function takeWinner(winner: unknown, isNews: boolean): void {
    if (!isPerson(winner)) return
    const { nickname, biggerName } = state.currentBiggerObtainUserInfo
    if (isNews && winner.nickname !== nickname) flash('biggerAvatar', NEW_WINNER)
    state.currentBiggerObtainUserInfo = { ...winner, biggerName: winner.biggerName || biggerName }
  }

  function takeReveller(reveller: unknown, isNews: boolean): void {
    const next = isPerson(reveller) ? reveller : {}
    if (isNews && next.avatar && next.avatar !== state.currentRevelersUserInfo.avatar)
      flash('showRevelersAnimation', NEW_REVELLER)
    state.currentRevelersUserInfo = next
  }

  async function getBiggerData(): Promise<void> {
    const mine = ++latest
    const data = { seriesId: draw.query.series_id, boxId: draw.box.state.number }
    const answer = await life.need({ url: api.blind_box.bigger, data })
    if (answer.code !== codes.ok) return
    await life.keep(draw.untilSeen())
    if (mine !== latest) return
    const isFirst = !state.biggerKinds.length
    state.biggerKinds = answer.data.biggerKinds
    take(answer.data, !isFirst)
  }

  function take({ progress, currentBiggerObtainUserInfo, currentRevelersUserInfo }: LadderRecord, isNews: boolean): void {
    takeWinner(currentBiggerObtainUserInfo, isNews)
    takeReveller(currentRevelersUserInfo, isNews)
    if (!progress) return
    if (!isNews) show(progress, true)
    else if (risen || progress.currentLevel !== state.biggerProgress.currentLevel) rise(progress)
    else show(progress)
  }

  watch(() => draw.box.state.answer, getBiggerData, { immediate: true })
  life.own(draw.hear('ladder', (pushed) => take(pushed, true)))

  return reactive({
    state,
    hasParty: computed(() => Number(draw.box.state.answer?.open_bigger_party) === 1),
    /** The level beside the bar: the next one, or the top. */
    goal: computed(() => state.biggerProgress.nextLevel || state.biggerProgress.currentLevel),
  })
}
