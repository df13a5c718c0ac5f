/*
 * Lists the accounts with their purses and spending, and books what the merchant adds or takes.
 * The list is searched first and cut to a page before any sums are made. A recharge changes no
 * purse here: it is checked, given a sign and handed to world.books as one movement.
 */
import type { Value } from '../../../src/domain/answers'
import { inYuan } from '../../../src/domain/money/money'
import { finder } from '../../../src/domain/search'
import { mobileIn } from '../../../src/domain/typed'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { keptOf } from '../../world/money/turnover'
import { refuse } from '../../world/refusal'
import { turnover } from './boards'
import { sum } from './figures'
import { ledgerOf } from './ledger'

const MOST = 1_000_000

/** The people of the shop, and what the merchant puts into their purses or takes out. */
export const users = {
  users(call: Call<{ keyword: Value; page: Value; date_end?: Value; date_start?: Value }>) {
    const { world, text, number } = call
    // The keyword is tried two ways: finder looks at the nickname, while `wanted` must equal the
    // whole id or mobile. If `wanted` is "12", it finds person 12 but not 123; an empty one
    // matches nobody this way.
    const [isNamed, wanted] = [finder(text('keyword')), mobileIn(text('keyword'))]
    const found = world.accounts.all.filter(
      ({ id, nickname, mobile }) => isNamed(nickname) || (wanted && [String(id), mobile].includes(wanted)),
    )
    return {
      list: pageOf(found, number('page', 1)).rows.map((person) => {
        const { id, nickname, avatar, mobile, level, purse } = person
        return {
          user_id: id,
          nickname,
          avatar,
          mobile,
          level_name: level,
          integral: purse.points,
          balance: inYuan(purse.beans),
          total_pay_price: inYuan(sum(world.turnover.payments({ by: person }), keptOf)),
          user_detail: turnover(person, world.lottery.draws.all({ by: person }), ledgerOf(call, person)),
        }
      }),
    }
  },

  user_recharge({ world, number, text, cents }: Call<{ num: Value; purse: Value; type: Value; user_id: Value }>) {
    const person = world.accounts.byId(number('user_id')) ?? refuse('用户不存在')
    const isPoints = text('purse') === 'integral'
    if (!isPoints && text('purse') !== 'balance') refuse('请选择积分或岚豆')
    // Points count as typed, beans in cents: 12.50 becomes 1250.
    const amount = isPoints ? Number(text('num')) : cents('num')
    // The limit is a million points or a million yuan, which is 100,000,000 cents. Text that is no
    // number gives NaN and fails the integer test, as 1.5 points does. The amount must be above
    // zero because the direction comes from `type` alone.
    if (!Number.isSafeInteger(amount) || amount <= 0 || amount > MOST * (isPoints ? 1 : 100)) refuse('请填写正确的数量')
    // Any type but "sub" adds.
    const takes = text('type') === 'sub'
    const moved = takes ? -amount : amount
    world.books.move({
      person,
      kind: 'reward',
      title: takes ? '后台扣除' : '后台充值',
      ...(isPoints ? { points: moved } : { beans: moved }),
    })
    return answer({ msg: takes ? '扣除成功' : '充值成功' })
  },
} satisfies Handlers
