import type { Call } from '../handler'
import { goodsComments } from '../records/comments'
import type { Appraisal } from '../world/goods/comments'
import { readJson } from '../world/outside'
import { sentPictures } from './sent-pictures'

const MOST_PICTURES = 6

interface Said {
  id?: unknown
  content?: unknown
  pic_list?: unknown
  grade_level?: unknown
  is_anonymous?: unknown
}

const appraisalIn = (call: Call, said: Said): Appraisal => ({
  line: said?.id,
  text: String(said?.content ?? '').trim(),
  grade: said?.grade_level,
  pictures: sentPictures({ ...call, data: said ?? {} }, 'pic_list', MOST_PICTURES),
  isNameless: Boolean(said?.is_anonymous),
})

function appraiseOrder(call: Call) {
  const { world, me, number, text } = call
  const order = world.sales.own(me(), number('order_id'))
  const said = readJson<Said[]>(text('appraiseData'))
  world.comments.appraise(
    order,
    (Array.isArray(said) ? said : []).map((one) => appraisalIn(call, one)),
  )
  return null
}

/** What buyers say: read by everybody, written by whoever has bought. */
export const appraise = (call: Call) => (call.method === 'POST' ? appraiseOrder(call) : goodsComments(call))
