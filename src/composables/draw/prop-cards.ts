import { reactive } from 'vue'
import { tell } from '@/composables/asking/action'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { NO_ANSWER, request } from '@/core/asking/request'
import { user } from '@/core/logins/user'
import { codes } from '@/domain/api-response'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'

export interface PropCard {
  id: number
  type: number
  name: string
  /** What it does. */
  desc?: string
}

/** The cards that are played with a draw. */
const WITH_A_DRAW = 1

/** Cards that somebody can play with a draw; one at a time. */
export function usePropCards(series_id: () => number | string) {
  const life = useLife()
  const state = reactive({
    propList: [] as PropCard[],
    /** The card for the next draw. */
    propCardItem: undefined as PropCard | undefined,
    /** The list of cards is open. */
    showUseProp: false,
    /** What the servers tell about the cards' times. */
    propTimingList: [] as unknown[],
  })

  onPage('show', async () => {
    if (!user.isLogin()) return
    const answer = await life.need({ url: api.blind_box.get_prop_timing, method: 'POST' })
    if (answer.code === codes.ok) state.propTimingList = answer.data
  })

  async function getPropCard(): Promise<boolean> {
    const asked = request({ url: api.blind_box.get_my_valid_prop, data: { seriesId: series_id() } })
    const answer = await life.keep(asked).catch(() => undefined)
    if (answer?.code !== codes.ok) return false
    state.propList = (answer.data.available as PropCard[]).filter(({ type }) => Number(type) === WITH_A_DRAW)
    return true
  }

  return reactive({
    state,
    /** A tap on the card line: takes the chosen card back, or opens the list. */
    async toggle(): Promise<void> {
      if (state.propCardItem) {
        state.propCardItem = undefined
        return
      }
      phone.feedback.showLoading({ title: '加载道具卡', mask: true })
      state.showUseProp = await getPropCard()
      phone.feedback.hideLoading()
      if (!state.showUseProp) tell(NO_ANSWER.msg)
    },
    /** Drops the chosen card if it is gone: it was played on another phone, or has ended. */
    async review(): Promise<void> {
      const chosen = state.propCardItem
      if (!chosen || !(await getPropCard()) || state.propCardItem !== chosen) return
      if (!state.propList.some(({ id }) => id === chosen.id)) state.propCardItem = undefined
    },
    close(): void {
      state.showUseProp = false
    },
    choose(card?: PropCard): void {
      state.propCardItem = card
      state.showUseProp = false
    },
  })
}

export type PropCards = ReturnType<typeof usePropCards>
