import { reactive } from 'vue'
import type { Draw } from '@/composables/draw'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { codes } from '@/domain/api-response'
import type { Reign, Throne as ThroneRecord } from '@/domain/draws/throne'

const HIGHLIGHT = 3000
const TURN = 1500

const kingOf = (record: Reign | [] | undefined): Reign | undefined => (Array.isArray(record) ? undefined : record)

/** The demon king: whoever holds the box now, and all who have held it. */
export function useThrone(draw: () => Draw) {
  const life = useLife()
  const state = reactive({
    currentBeData: undefined as Reign | undefined,
    devilList: [] as Reign[],
    mydevilData: undefined as Reign | undefined,
    /** What has just changed. */
    timeChange: false,
    awardChange: false,
    avatarChange: false,
  })

  const flash = (flag: 'timeChange' | 'awardChange' | 'avatarChange', ms: number, then = () => {}) => {
    state[flag] = true
    life.after(ms, () => {
      state[flag] = false
      then()
    })
  }

  /** Whoever turns round may have lost the throne again by then. */
  let king: Reign | undefined

  return {
    state,
    async getBigDevilList(): Promise<void> {
      const { query, box } = draw()
      const data = { series_id: query.series_id, box_id: box.state.number || query.box_id }
      const answer = await life.need({ url: api.blind_box.be_log, data, shape: {} })
      if (answer.code !== codes.ok) return
      state.mydevilData = answer.data.my
      void this.follow(answer.data)
    },

    /** A pushed state. An old king turns round before the new one takes his place. */
    async follow({ currentBeData, allBeUser }: Partial<ThroneRecord>): Promise<void> {
      if (!currentBeData) return
      await life.keep(draw().untilSeen())
      const before = state.currentBeData
      const next = (king = kingOf(currentBeData))
      if (before && next) {
        if (next.time !== before.time) flash('timeChange', HIGHLIGHT)
        if (next.award_amount !== before.award_amount) flash('awardChange', HIGHLIGHT)
      }
      if (before && next && next.avatar !== before.avatar) flash('avatarChange', TURN, () => (state.currentBeData = king))
      else state.currentBeData = next
      if (allBeUser?.length) state.devilList = allBeUser
    },
  }
}

export type Throne = ReturnType<typeof useThrone>
