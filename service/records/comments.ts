import { localDate } from '../../src/domain/dates'
import { commentFilters, type GoodsComment as CommentRecord } from '../../src/domain/goods'
import { pageOf, type Call } from '../handler'
import type { GoodsComment } from '../world/goods/comments'
import type { World } from '../world/index'

const filterNames: [filter: number, name: string][] = [
  [commentFilters.all, '全部'],
  [commentFilters.good, '好评'],
  [commentFilters.middle, '中评'],
  [commentFilters.bad, '差评'],
  [commentFilters.withPictures, '有图'],
]

const belongsTo = (filter: number, { grade, pictures }: GoodsComment) =>
  filter === commentFilters.all || (filter === commentFilters.withPictures ? pictures.length > 0 : grade === filter)

/** Whoever has written it under their name goes by their present one. */
export const writerOf = ({ accounts }: World, comment: GoodsComment): Pick<GoodsComment, 'avatar' | 'nickname'> =>
  (!comment.isNameless && accounts.byId(comment.userId ?? 0)) || comment

const record =
  (world: World) =>
  (comment: GoodsComment): CommentRecord => {
    const { avatar, nickname } = writerOf(world, comment)
    return {
      id: comment.id,
      avatar,
      nickname,
      time: localDate(comment.at),
      attr_name: comment.style,
      content: comment.text,
      pic_url: comment.pictures,
      reply_content: comment.reply,
    }
  }

/** A page of what buyers said about a goods, and how many said it in each tone. */
export function goodsComments({ world, number }: Call) {
  const comments = world.comments.ofGoods(number('goods_id'))
  const shown = comments.filter((comment) => belongsTo(number('status'), comment))
  const { rows, pages } = pageOf(shown, number('page', 1), number('limit', 10))
  return {
    list: rows.map(record(world)),
    pagination: { page_count: pages },
    comment_count: filterNames.map(([index, name]) => ({
      index,
      name,
      count: comments.filter((comment) => belongsTo(index, comment)).length,
    })),
  }
}
