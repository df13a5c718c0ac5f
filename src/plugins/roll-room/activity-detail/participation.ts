/*
 * Keeps a room up to date for as long as its page is shown. Each look at the servers goes through
 * `lookAgain`, which hands the room to `follow`; that sets the countdown to the next turn, and the
 * countdown calls `lookAgain` again, until the room is drawn and the winners are fetched. Hiding
 * the page stops the countdown, and showing it loads the room anew. `state.id` has to be set by
 * whoever uses this before the first load, since requests read it when they are sent.
 */
import { reactive } from 'vue'
import { useAction } from '@/composables/asking/action'
import { useRecord } from '@/composables/asking/record'
import { loginFirst } from '@/composables/login-first'
import { useCountdown } from '@/composables/page/countdown'
import { useLife } from '@/composables/page/life'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { inform } from '@/core/dialogs'
import { codes } from '@/domain/api-response'
import { NEEDS_CODE, roomStates } from '@/domain/campaigns/roll-room'
import { readDate } from '@/domain/dates'
import { is, type Flag } from '@/domain/flags'
import { phone } from '@/kit'
import { onPage } from '@/kit/page-hooks'
import type { PrizeRoom, RollRoom } from '../room'

export interface RoomInfo extends RollRoom {
  /** In seconds since 1970. */
  start_time: number | string
  /** When its prizes are drawn. */
  end_time: string
  /** Seconds until it begins, or until its prizes are drawn. */
  less_time: number | string
  award_type: Flag
  /** One of `openTypes`. */
  open_type: Flag
  /**
   * Equals `NEEDS_CODE` where a code word is asked for.
   */
  join_tips: Flag
  joined: Flag
  join_num: number | string
  num: number | string
  left_num: number | string
}

export interface RollWinner {
  user_id: number | string
  avatar: string
  name: string
  award: string
}

interface RollDetail {
  info: RoomInfo
  awardList: PrizeRoom['award']
}

export const needsCode = ({ status, join_tips, joined }: RoomInfo): boolean =>
  is(status, roomStates.running) && is(join_tips, NEEDS_CODE) && !is(joined)
/**
 * Doesn't look at the code word: a room that needs one can be joined with an empty field, and the
 * servers decide.
 */
export const canJoin = ({ status, joined }: RoomInfo): boolean => is(status, roomStates.running) && !is(joined)

/** A room as long as somebody looks at it: it begins and draws by itself. */
export function useRoom() {
  const life = useLife()
  const countdown = useCountdown()
  const action = useAction()
  const detail = useRecord<RollDetail>({
    // A refused room has nothing to show, so the page goes back once the message is closed.
    refusal: (content) => void life.keep(inform(content)).then(() => phone.pages.back()),
  })
  const state = reactive({
    id: '' as number | string,
    code_word: '',
    /** Nothing as long as nobody knows them. */
    winners: undefined as RollWinner[] | undefined,
  })

  async function getWinners(): Promise<void> {
    const { code, data } = await life.need({
      url: api.roll.rewardLog,
      data: { id: state.id },
      shape: [{ user_id: '' }],
    })
    // A failure leaves `winners` as it was, so an unknown result doesn't look like an empty list.
    if (code === codes.ok) state.winners = data
  }

  const ask = () =>
    request({
      url: api.roll.detail,
      data: { id: state.id },
      shape: { info: { status: 0, title: '' }, awardList: [] },
    })

  // Brings both turns to milliseconds: a `start_time` of 1700000000 becomes 1700000000000, while
  // `end_time` is a date to be read. A drawn room has no turn, and a time that can't be read gives
  // NaN; both stop the countdown.
  function follow({ status, start_time, end_time }: RoomInfo): void {
    const turns: Record<number, number> = {
      [roomStates.waiting]: Number(start_time) * 1000,
      [roomStates.running]: readDate(end_time),
    }
    const turn = turns[Number(status)]
    if (turn) countdown.waitFor(turn, () => void lookAgain())
    else countdown.stop()
    if (is(status, roomStates.drawn)) void getWinners()
  }

  async function lookAgain(asked = ask): Promise<void> {
    // Without a room the countdown is left alone.
    const room = await detail.take(asked)
    if (room) follow(room.info)
  }

  async function load(): Promise<void> {
    const lower = life.own(phone.feedback.showLoading({ title: '加载中', mask: true }))
    // `finally` takes the loading mask away after a failure too. Looks started by the countdown
    // use plain `ask` and show no mask.
    await lookAgain(() => ask().finally(lower))
  }
  onPage('show', () => void load())
  onPage('hide', () => countdown.stop())

  return {
    state,
    detail,
    countdown,
    load,
    async join(): Promise<void> {
      const room = detail.value?.info
      // The login comes last, so nobody is sent there for a room they couldn't join anyway.
      if (!room || !canJoin(room) || !loginFirst()) return
      // Spreading `false` adds nothing, so `code_word` is left out where none is needed.
      const data = { id: state.id, ...(needsCode(room) && { code_word: state.code_word }) }
      const sent = { url: api.roll.join, method: 'POST', data } as const
      const answer = await action.send(sent, { mask: '', accept: 'all' })
      if (!answer) return
      phone.feedback.showToast({ title: answer.msg, mask: true })
      // Noted at once, so the page knows of it even when the look that follows fails.
      if (answer.code === codes.ok) room.joined = 1
      void lookAgain()
    },
  }
}

export type Room = ReturnType<typeof useRoom>
