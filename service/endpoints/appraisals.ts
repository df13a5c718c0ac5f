/*
 * Shows the comments on a goods and takes in new ones for an order, with `appraise` choosing
 * between the two by the method. Reading filters the comments by tone and cuts them to a page.
 * Writing turns each record of `appraiseData` into an Appraisal and hands them over together with
 * the order.
 */
import type { Encoded, Value } from '../../src/domain/answers'
import { commentFilters } from '../../src/domain/goods/goods'
import { mostPoints } from '../../src/domain/pictures'
import type { Fields } from '../fields'
import { answer, pageOf, type Call } from '../handler'
import { commentRecord } from '../records/comments'
import type { Appraisal, GoodsComment } from '../world/goods/comments'
import { sentPictures } from './sent-pictures'

const filterNames: [filter: number, name: string][] = [
  [commentFilters.all, '全部'],
  [commentFilters.good, '好评'],
  [commentFilters.middle, '中评'],
  [commentFilters.bad, '差评'],
  [commentFilters.withPictures, '有图'],
]

const belongsTo = (filter: number, { grade, pictures }: GoodsComment) =>
  filter === commentFilters.all || (filter === commentFilters.withPictures ? pictures.length > 0 : grade === filter)

interface Appraised {
  /** Whose comments are read. */
  goods_id: Value
  /**
   * One of commentFilters. The tones are compared directly with a comment's grade, so filters and
   * grades must keep the same numbers.
   */
  status: Value
  page: Value
  limit: Value
  /** What is said of an order, goods by goods. */
  order_id: Value
  appraiseData: Encoded<{ id: Value; content: string; pic_list: string[]; grade_level: number; is_anonymous: boolean }[]>
}

/** A page of what buyers said about a goods, and how many said it in each tone. */
function goodsComments({ world, number }: Call<Partial<Appraised>>) {
  // Kept unfiltered because the counts below need every comment: with 10 comments, 7 of them good,
  // asking for the good ones lists 7 but still counts 10 for all. One with pictures counts under
  // its tone and again under pictures, so the counts don't add up to the total.
  const comments = world.comments.ofGoods(number('goods_id'))
  const shown = comments.filter((comment) => belongsTo(number('status'), comment))
  const { rows, pages } = pageOf(shown, number('page', 1), number('limit', 10))
  return {
    list: rows.map(commentRecord(world)),
    pagination: { page_count: pages },
    comment_count: filterNames.map(([index, name]) => ({
      index,
      name,
      count: comments.filter((comment) => belongsTo(index, comment)).length,
    })),
  }
}

const MOST_PICTURES = 6

/**
 * The fields are those of one record, so `id` is a line of the order here, not a goods; the call
 * itself is passed on only for the pictures.
 */
const appraisalIn = (call: Call, { number, text, texts }: Fields): Appraisal => ({
  line: number('id'),
  text: text('content'),
  grade: number('grade_level'),
  pictures: sentPictures(call, texts('pic_list'), MOST_PICTURES, mostPoints.appraisal),
  isNameless: number('is_anonymous') === 1,
})

function appraiseOrder(call: Call<Partial<Appraised>>) {
  const { world, me, number, records } = call
  const order = world.sales.own(me(), number('order_id'))
  world.comments.appraise(
    order,
    records('appraiseData').map((said) => appraisalIn(call, said)),
  )
  return answer({})
}

/** What buyers say: read by everybody, written by whoever has bought. */
export const appraise = (call: Call<Partial<Appraised>>) => (call.method === 'POST' ? appraiseOrder(call) : goodsComments(call))
