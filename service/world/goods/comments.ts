import { DAY } from '../../../src/domain/dates'
import { lengthOf } from '../../../src/domain/typed'
import { Dice } from '../dice'
import type { Env } from '../env'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'
import type { Line, Order } from '../sales/order'
import type { Goods } from './goods'

export const grades = { good: 3, middle: 2, bad: 1 } as const
export type Grade = (typeof grades)[keyof typeof grades]

/** What a buyer says about a goods. */
export interface GoodsComment {
  id: number
  goodsId: number
  /** Whoever has written it here. */
  userId?: number
  /** They keep their name to themselves. */
  isNameless?: boolean
  nickname: string
  avatar: string
  at: number
  /** The bought combination, in words. */
  style: string
  text: string
  pictures: string[]
  reply: string
  grade: Grade
  /** The merchant doesn't show it to buyers. */
  hidden?: boolean
}

/** What its buyer says about one goods of an order. */
export interface Appraisal {
  /** The line of the order. */
  line: unknown
  text: string
  grade: unknown
  pictures: string[]
  isNameless: boolean
}

const LONGEST = 500
const SILENT = '该买家没有留下文字评价'
const NOBODY = { isNameless: true, nickname: '匿名用户', avatar: '/img/avatar/guest.png' }

/** Whether its buyer can still say something about an order: once, when they have it. */
export const awaitsAppraisal = ({ state, appraised }: Order): boolean => state === 'done' && !appraised

/** What was paid back before it left never came to its buyer, who can say nothing about it. */
export const hasCome = ({ parcels, doneAt = Infinity }: Order, line: Line): boolean =>
  !line.refund || line.refund.at > doneAt || parcels.some(({ lines }) => lines.includes(line))

function commentOn(order: Order, { line: id, text, grade, pictures, isNameless }: Appraisal): Omit<GoodsComment, 'id' | 'at'> {
  const { goods, options } = order.lines.find((line) => line.id === id && hasCome(order, line)) ?? refuse('商品不存在')
  if (lengthOf(text) > LONGEST) refuse(`评价内容最多${LONGEST}个字`)
  const { id: userId, nickname, avatar } = order.person
  return {
    userId,
    ...(isNameless ? NOBODY : { nickname, avatar }),
    goodsId: goods.id,
    style: options,
    text: text || SILENT,
    pictures,
    reply: '',
    grade: Object.values(grades).find((known) => known === grade) ?? refuse('请选择评价等级'),
  }
}

const buyers = ['一颗小番茄', '阿澈', '周末不加班', 'Momo酱', '橘子汽水', '今天也要早睡', '收藏柜满了', '小满']

const words: [grade: Grade, text: string, reply?: string][] = [
  [3, '比图片还可爱！表情画得特别细，摆在工位上同事都来问在哪里买的。'],
  [3, '包装很严实，盒子一点没压坏，送朋友生日她开心坏了。', '谢谢喜欢，祝您的朋友生日快乐！'],
  [2, '做工不错，就是比想象中小一点点，下单前看好尺寸。', '详情页里有尺寸图，也可以问问客服哦～'],
  [3, '第二次回购了，凑齐一整套的感觉真好。'],
  [3, '颜色很正，没有异味。'],
  [1, '收到时有一处溢色，联系客服后给换了新的，态度还可以。', '给您添麻烦了，我们已经加强出厂检查。'],
  [2, '物流慢了两天，东西没问题。'],
  [3, '喜欢喜欢喜欢！'],
]

/** What people write here; the shop's past has the numbers below. */
const FIRST_ID = 100_000_000
const newestFirst = (one: GoodsComment, other: GoodsComment) => other.at - one.at

export function createComments({ now }: Env, goodsById: (id: number) => Goods | undefined) {
  const start = now()
  const written = new Map<number, GoodsComment[]>()
  let added = 0

  function beginning(item: Goods): GoodsComment[] {
    const dice = new Dice(`comments ${item.id}`)
    // Some goods have not been talked about yet.
    const count = item.id % 5 === 0 ? 0 : dice.between(2, words.length)
    return Array.from({ length: count }, (_, index) => {
      const [grade, text, reply = ''] = words[(item.id + index) % words.length]
      const buyer = buyers[(item.id * 3 + index) % buyers.length]
      const style = item.styles[index % item.styles.length]
      return {
        id: item.id * 100 + index,
        goodsId: item.id,
        nickname: buyer,
        avatar: `/img/avatar/${buyer}.png`,
        at: start - (index * 3 + 1) * DAY - dice.between(0, DAY),
        style: style.choice.map((value, group) => item.attrGroups[group].attr_list[value].attr_name).join(' '),
        text,
        pictures: index % 3 === 0 ? [style.picture, item.pictures[1 + (index % 3)]].filter(Boolean) : [],
        reply,
        grade,
      }
    })
  }

  function ofGoods(goodsId: number): GoodsComment[] {
    const goods = goodsById(goodsId)
    const own = written.get(goodsId) ?? (goods ? beginning(goods) : [])
    written.set(goodsId, own)
    return own
  }

  return {
    /** The merchant has just made a goods: nobody has bought it yet. */
    begin: (goodsId: number) => void written.set(goodsId, []),
    /** What buyers read, the newest first. */
    ofGoods: (goodsId: number) =>
      ofGoods(goodsId)
        .filter(({ hidden }) => !hidden)
        .sort(newestFirst),
    /** Everything that was said about these goods, and what people have written since about any other. */
    all(goods: readonly Goods[]): GoodsComment[] {
      const own = new Set(goods.map(({ id }) => id))
      for (const id of own) ofGoods(id)
      return [...written]
        .flatMap(([goodsId, comments]) => (own.has(goodsId) ? comments : comments.filter(({ id }) => id > FIRST_ID)))
        .sort(newestFirst)
    },
    /** Takes back everything that somebody has said. */
    forget({ id }: Account): void {
      for (const [goods, comments] of written)
        written.set(
          goods,
          comments.filter((comment) => comment.userId !== id),
        )
    },
    /** Everything that a buyer says about an order. */
    appraise(order: Order, appraisals: readonly Appraisal[]): void {
      if (order.appraised) refuse('该订单已评价')
      if (!awaitsAppraisal(order)) refuse('确认收货后才能评价')
      const comments = appraisals.map((appraisal) => commentOn(order, appraisal))
      if (!comments.length) refuse('请填写评价')
      if (new Set(appraisals.map(({ line }) => line)).size < comments.length) refuse('每件商品只能评价一次')
      for (const comment of comments) ofGoods(comment.goodsId).push({ ...comment, id: FIRST_ID + ++added, at: now() })
      order.appraised = true
    },
    /** The merchant answers, and decides whether others read it. */
    answer(comment: GoodsComment, reply: string, hidden: boolean): void {
      if (lengthOf(reply) > LONGEST) refuse(`回复内容最多${LONGEST}个字`)
      Object.assign(comment, { reply, hidden })
    },
  }
}
