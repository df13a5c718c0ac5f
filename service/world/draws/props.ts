import { refuse } from '../../refusal'
import type { Account } from '../accounts'
import type { Books } from '../books'
import type { Order } from './orders'

/** Pays a part of a draw back in points. */
const REBATE = 1
const BACK = 0.1

export interface PropCard {
  id: number
  owner: number
  type: number
  name: string
  desc: string
  usedFor: string
}

/** Cards that somebody can play with a draw. */
export function createProps(first: Account, books: Books) {
  const rebate = { type: REBATE, name: '一成返还卡', desc: '抽赏后返还一成金额的积分' }
  const cards: PropCard[] = [1, 2].map((id) => ({ ...rebate, id, owner: first.id, usedFor: '' }))

  return {
    of: (owner: number) => cards.filter((card) => card.owner === owner && !card.usedFor),
    /** Plays a card with a draw that was paid; gives the points that it brings back. */
    use({ no, account, state, price }: Order, id: number): number {
      if (state !== 'done') refuse('订单尚未完成')
      if (cards.some(({ usedFor }) => usedFor === no)) refuse('该订单已使用过道具卡')
      const mine = (card: PropCard) => card.owner === account.id && !card.usedFor && (!id || card.id === id)
      const card = cards.find(mine) ?? refuse('没有可用的道具卡')
      card.usedFor = no
      const points = Math.floor((price.original - price.coupon) * BACK)
      books.move({ person: account, kind: 'prop', title: `${card.name}返还`, order: no, points })
      return points
    },
  }
}
