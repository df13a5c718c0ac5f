import { buyerActions } from '../../src/domain/own-order'
import { goodsComments } from '../records/comments'
import type { Call } from '../handler'
import { ownOrder } from '../records/own-orders'
import { refuse } from '../world/refusal'
import { readJson } from '../world/outside'
import { sentPictures } from './sent-pictures'
import { grades, type Grade, type GoodsComment } from '../world/goods/comments'
import type { Line, Order } from '../world/sales/order'

const MOST_PICTURES = 6
const LONGEST = 500
const SILENT = '该买家没有留下文字评价'
const NOBODY = { isNameless: true, nickname: '匿名用户', avatar: '/img/avatar/guest.png' }

interface Appraisal {
  id?: unknown
  content?: unknown
  pic_list?: unknown
  grade_level?: unknown
  is_anonymous?: unknown
}

function commentOn(call: Call, { goods, options }: Line, said: Appraisal): Omit<GoodsComment, 'id' | 'at'> {
  const { id: userId, nickname, avatar } = call.me()
  const text = String(said.content ?? '').trim()
  if (text.length > LONGEST) refuse(`评价内容最多${LONGEST}个字`)
  const grade = Object.values(grades).find((known) => known === said.grade_level) ?? refuse('请选择评价等级')
  return {
    userId,
    ...(said.is_anonymous ? NOBODY : { nickname, avatar }),
    goodsId: goods.id,
    style: options,
    text: text || SILENT,
    pictures: sentPictures({ ...call, data: said }, 'pic_list', MOST_PICTURES),
    reply: '',
    grade: grade as Grade,
  }
}

/** Everything that a buyer says about an order, once. */
function appraiseOrder(call: Call) {
  const { world, me, number, text } = call
  const order: Order = world.sales.own(me(), number('order_id'))
  if (order.appraised) refuse('该订单已评价')
  if (!buyerActions(ownOrder(order, world.now())).includes('appraise')) refuse('确认收货后才能评价')
  const said = readJson<Appraisal[]>(text('appraiseData'))
  const comments = (Array.isArray(said) ? said : []).map((appraisal) => {
    const line = order.lines.find(({ id }) => id === appraisal?.id) ?? refuse('商品不存在')
    return commentOn(call, line, appraisal)
  })
  if (!comments.length) refuse('请填写评价')
  if (new Set(said?.map(({ id }) => id)).size < comments.length) refuse('每件商品只能评价一次')
  comments.forEach(world.comments.add)
  order.appraised = true
  return null
}

/** What buyers say: read by everybody, written by whoever has bought. */
export const appraise = (call: Call) => (call.method === 'POST' ? appraiseOrder(call) : goodsComments(call))
