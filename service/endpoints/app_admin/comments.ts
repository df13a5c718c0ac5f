/*
 * Lists buyers' comments on the mall's goods, and lets the merchant answer or hide one. `all` is
 * the common source, so a comment on goods outside the mall can't be found here. Editing reads a
 * record with its edition mark first, then sends the mark back when saving.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import { finder } from '../../../src/domain/search'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { writerOf } from '../../records/comments'
import type { GoodsComment } from '../../world/goods/comments'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'
import { formIn } from './form'

const WAITING = 'waiting'

const all = ({ comments, goods }: World) => comments.all(goods.mall.goods)

/** Nobody has answered them yet. */
export const unanswered = (world: World): GoodsComment[] => all(world).filter(({ reply }) => !reply)

function record(world: World, comment: GoodsComment) {
  const { nickname, avatar } = writerOf(world, comment)
  // Goods may be gone while their comments remain; the record then shows an empty name and cover
  // but keeps the goods' id.
  const item = world.goods.byId(comment.goodsId)
  return {
    id: comment.id,
    nickname,
    avatar,
    time: localDateTime(comment.at),
    grade_level: comment.grade,
    content: comment.text,
    pic_url: comment.pictures,
    reply_content: comment.reply,
    is_show: comment.hidden ? '0' : '1',
    goods: { id: comment.goodsId, name: item?.name ?? '', cover_pic: item?.cover ?? '', attr_name: comment.style },
  }
}

const find = ({ world }: Call, id: number): GoodsComment => all(world).find((one) => one.id === id) ?? refuse('评论不存在')

/** What buyers say about the shop's goods. The merchant answers, and decides what others read. */
export const comments = {
  comments({ world, text, number }: Call<{ keyword: Value; page: Value; status: Value }>) {
    const [wanted, isNamed] = [text('status'), finder(text('keyword'))]
    const fits = (comment: GoodsComment) => {
      const { grade, reply, text: said, goodsId } = comment
      // 'waiting' asks for comments without a reply, any other value for a grade. An empty one
      // skips both tests.
      if (wanted && (wanted === WAITING ? reply : String(grade) !== wanted)) return false
      // One search covers what was said, who said it and the name of the goods, which may be
      // undefined.
      return isNamed(said, writerOf(world, comment).nickname, world.goods.byId(goodsId)?.name)
    }
    return { list: pageOf(all(world).filter(fits), number('page', 1)).rows.map((comment) => record(world, comment)) }
  },

  comment_edit(call: Call<{ form?: Value; id?: Value }>) {
    const { world, method, number } = call
    if (method !== 'POST') {
      const comment = find(call, number('id'))
      return { detail: { ...record(world, comment), edition: world.editions.mark(`comment/${comment.id}`) } }
    }
    const form = formIn(call)
    const comment = find(call, form.number('id'))
    // The reply and the hiding are saved together under one edition, so two people working on the
    // same comment can't silently undo each other. Only '0' hides; a form without `is_show` leaves
    // the comment visible.
    world.editions.save(`comment/${comment.id}`, form.text('edition'), () =>
      world.comments.answer(comment, form.text('reply_content'), form.text('is_show') === '0'),
    )
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers
