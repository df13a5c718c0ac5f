/*
 * Turns a comment on goods into the record that pages show, with the writer's present name or the
 * one kept in the comment.
 */
import { localDate } from '../../src/domain/dates'
import type { GoodsComment as CommentRecord } from '../../src/domain/goods/goods'
import type { GoodsComment } from '../world/goods/comments'
import type { World } from '../world/index'

/** Whoever has written it under their name goes by their present one. */
export const writerOf = ({ accounts }: World, comment: GoodsComment): Pick<GoodsComment, 'avatar' | 'nickname'> =>
  (!comment.isNameless && accounts.byId(comment.userId ?? 0)) || comment

/**
 * Takes the world first, so that the result can be handed to map.
 */
export const commentRecord =
  (world: World) =>
  (comment: GoodsComment): CommentRecord => {
    // Picture and name come from the same source, so they can't be mixed.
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
