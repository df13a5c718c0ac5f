import { localDateTime } from '../../../src/domain/dates'
import { finder } from '../../../src/domain/search'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { writerOf } from '../../records/comments'
import type { GoodsComment } from '../../world/goods/comments'
import type { World } from '../../world/index'
import { readJson } from '../../world/outside'
import { refuse } from '../../world/refusal'

const WAITING = 'waiting'

const all = ({ comments, goods }: World) => comments.all(goods.mall.goods)

/** Nobody has answered them yet. */
export const unanswered = (world: World): GoodsComment[] => all(world).filter(({ reply }) => !reply)

function record(world: World, comment: GoodsComment) {
  const { nickname, avatar } = writerOf(world, comment)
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

const find = ({ world }: Call, id: unknown): GoodsComment =>
  all(world).find((one) => one.id === Number(id)) ?? refuse('评论不存在')

/** What buyers say about the shop's goods. The merchant answers, and decides what others read. */
export const comments = {
  comments({ world, text, number }) {
    const [wanted, isNamed] = [text('status'), finder(text('keyword'))]
    const fits = (comment: GoodsComment) => {
      const { grade, reply, text: said, goodsId } = comment
      if (wanted && (wanted === WAITING ? reply : String(grade) !== wanted)) return false
      return isNamed(said, writerOf(world, comment).nickname, world.goods.byId(goodsId)?.name)
    }
    return { list: pageOf(all(world).filter(fits), number('page', 1)).rows.map((comment) => record(world, comment)) }
  },

  comment_edit(call) {
    const { world, method, text, number } = call
    if (method !== 'POST') {
      const comment = find(call, number('id'))
      return { detail: { ...record(world, comment), edition: world.editions.mark(`comment/${comment.id}`) } }
    }
    const form = readJson<Record<string, unknown>>(text('form')) ?? refuse('保存失败，请重试')
    const comment = find(call, form.id)
    const reply = String(form.reply_content ?? '').trim()
    world.editions.save(`comment/${comment.id}`, form.edition, () =>
      world.comments.answer(comment, reply, String(form.is_show) === '0'),
    )
    return answer({ msg: '保存成功' })
  },
} satisfies Handlers<'app_admin'>
