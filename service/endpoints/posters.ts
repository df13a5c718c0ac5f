/*
 * Gathers what a poster says about goods, builds the link it carries, and stores finished posters.
 * goodsPoster makes the information, and makePoster combines it with the form's choices and files
 * the parts under the account, if there is one.
 */
import { inYuan } from '../../src/domain/money/money'
import { posterParts, type PosterForm, type PosterInfo } from '../../src/domain/poster'
import type { Call } from '../handler'
import { saleAt, type Goods } from '../world/goods/goods'

/**
 * The first colour is also the fallback in makePoster, so its place matters.
 */
const colors = ['#ff4544', '#f39800', '#ff547b', '#7783ea', '#4a90e2', '#3fb37f', '#333333']

export const posterChoices = { color: colors, poster_style: ['1', '2', '3', '4'], image_style: ['1', '2', '3', '4', '5'] }

/** An address that a phone's camera opens: a page of the app, and who has sent it. */
export const shareLink = ({ origin, account }: Call, page: string) =>
  `${origin}/${account ? `?user_id=${account.id}` : ''}#${page}`

function priceOf({ negotiable, points, price }: Goods): string {
  // The checks run in this order: negotiable goods show no figure at all, goods without points
  // show money alone, and goods with points add money only if the price is not 0. So 100 points
  // and no price read "100积分".
  if (negotiable) return '价格面议'
  const money = `￥${inYuan(price)}`
  if (!points) return money
  return price ? `${points}积分+${money}` : `${points}积分`
}

export function goodsPoster(call: Call, goods: Goods, page: string): PosterInfo {
  const { world, account } = call
  const sale = saleAt(goods, world.now())
  // Pictures of the goods and of their styles are joined, keeping the first of each: a, b followed
  // by b, c gives a, b, c. With no sale running, flash_price has no price text.
  return {
    name: goods.name,
    remark: goods.subtitle,
    price: priceOf(goods),
    flash_price: sale && `￥${inYuan(sale.price)}`,
    pic_list: [...goods.pictures, ...goods.styles.map((style) => style.picture)].filter(
      (picture, place, all) => all.indexOf(picture) === place,
    ),
    nickname: account?.nickname,
    avatar: account?.avatar,
    link: shareLink(call, page),
  }
}

/** Has a poster made; its picture waits at the address. */
export function makePoster({ world, account, text }: Call<Partial<PosterForm>>, info: PosterInfo): { pic_url: string } {
  // A colour outside the list is replaced by the first one. The other three choices are passed on
  // as sent, and become 1 when empty.
  const form: PosterForm = {
    color: colors.includes(text('color')) ? text('color') : colors[0],
    style: text('style') || 1,
    typesetting: text('typesetting') || 1,
    type: text('type') || 1,
  }
  return { pic_url: world.posters.add({ by: account, parts: posterParts(info, form) }) }
}
