/*
 * Redeems codes for the caller, lists what was redeemed and tells the app which series the welfare
 * entry opens.
 */
import type { Value } from '../../src/domain/answers'
import { localDateTime } from '../../src/domain/dates'
import { answer, pageOf, type Call, type Handlers } from '../handler'

/** Where the welfare entry leads. */
const WELFARE_SERIES = 1

export const codes = {
  exchangeSet({ world }) {
    const { id, playId } = world.lottery.boxes.seriesOf(WELFARE_SERIES)
    return { is_open: 1, series_id: id, play_id: playId }
  },
  exchangeLog({ world, me, number }: Call<{ limit: Value; page: Value }>) {
    // An empty list can give 0 pages, which is why `last_page` is raised to at least 1.
    const { rows, pages } = pageOf(world.codes.of(me()), number('page', 1), number('limit', 10))
    return {
      data: rows.map(({ id, at, name, num }) => ({ id, name, num, create_time: localDateTime(at) })),
      last_page: Math.max(1, pages),
    }
  },
  doExchange({ world, me, text }: Call<{ code: Value }>) {
    // The message needs both parts, so a code that can't be redeemed has to throw inside redeem.
    const { name, num } = world.codes.redeem(me(), text('code'))
    return answer({ msg: `兑换成功，获得${name} * ${num}` })
  },
} satisfies Handlers
