/*
 * Serves the merchant's pages for the goods of the mall: the list, the shelf switch, deletion and
 * the form. Methods that work on one goods fetch it through `goodsBy`, and changes go through
 * `world.goods`, so this code holds no state. The last four members fill the choices of the form.
 */
import type { Value } from '../../../src/domain/answers'
import { inYuan } from '../../../src/domain/money/money'
import { finder } from '../../../src/domain/search'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import { promises, waysToBuyers } from '../../records/goods'
import { FAR_AWAY, isOffShelf, type Goods } from '../../world/goods/goods'
import { refuse } from '../../world/refusal'
import { formIn } from './form'
import { goodsForm, planIn } from './goods-form'

const goodsBy = ({ world }: Call, id: number): Goods => {
  // A goods marked as deleted is refused just like a number that does not exist, so a stale page
  // can neither edit nor delete it again.
  const goods = world.goods.mall.byId(id)
  return goods && !goods.deleted ? goods : refuse('该商品已删除')
}

const ON_SALE = '1'

/** The goods of the mall. Orders keep what was bought, whatever becomes of a goods. */
export const goods = {
  goods({ world, text, number }: Call<{ keyword: Value; page: Value; status: Value }>) {
    const [isNamed, onSale] = [finder(text('keyword')), text('status') === ON_SALE]
    // With status '1' a goods stays if `isOffShelf` gives false, since false differs from true;
    // with another status, only those off the shelf stay. `filter` makes a new array, so reversing
    // it below leaves the mall's own order alone.
    const found = world.goods.mall.goods.filter(
      (one) => !one.deleted && isOffShelf(one, world.now()) !== onSale && isNamed(one.name),
    )
    // What was added last stands first.
    return {
      list: pageOf(found.reverse(), number('page', 1)).rows.map(({ id, name, price, stock, cover }) => ({
        id,
        name,
        price: inYuan(price),
        goods_stock: stock,
        goodsWarehouse: { cover_pic: cover },
      })),
    }
  },

  goods_switch(call: Call<{ id: Value; status: Value }>) {
    const item = goodsBy(call, call.number('id'))
    call.world.goods.withdraw(item, call.text('status') !== ON_SALE)
    return answer({ msg: item.withdrawn ? '已下架' : '已上架' })
  },

  goods_destroy(call: Call<{ id: Value }>) {
    call.world.goods.remove(goodsBy(call, call.number('id')))
    return answer({ msg: '删除成功' })
  },

  goods_edit(call: Call<{ form?: Value; id?: Value }>) {
    const { world, method, number } = call
    if (method !== 'POST') return { detail: goodsForm(world, goodsBy(call, number('id'))) }
    const form = formIn(call, '请填写商品信息')
    if (form.number('id')) {
      const item = goodsBy(call, form.number('id'))
      // The edition sent with the form goes along with the change, and the form is turned into a
      // plan only inside the callback. Without a number the goods is new, and its comments begin
      // under the id that `save` returns.
      world.editions.save(`goods/${item.id}`, form.text('edition'), () => world.goods.save(planIn(world, form), item))
    } else world.comments.begin(world.goods.save(planIn(world, form)).id)
    return answer({ msg: '保存成功' })
  },

  goods_services: (_: Call<{ id: Value }>) => ({ list: promises.map(({ name }, place) => ({ id: place + 1, name })) }),
  goods_freight: (_: Call<{ id: Value }>) => ({
    list: [
      { id: 1, name: '全国配送' },
      { id: 2, name: `${FAR_AWAY.join('、')}不配送` },
    ],
  }),
  goods_shipping: (_: Call<{ id: Value }>) => ({ list: Object.entries(waysToBuyers).map(([id, name]) => ({ id, name })) }),
  goods_cards: ({ world }) => ({
    list: world.coupons.kinds
      .filter(({ id, isReserved }) => !isReserved && world.coupons.isGood(id))
      .map(({ id, name }) => ({ id, name })),
  }),
} satisfies Handlers
