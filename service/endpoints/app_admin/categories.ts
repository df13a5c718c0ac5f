/*
 * Shows and edits the category trees of the mall and of its merchants with the same functions.
 * `mallIn` and `merchantIn` wrap either one as `ShopShelves`, and `edit`, `save` and `destroy`
 * work on whichever they get. Saving a known category goes through its edition mark, which `edit`
 * hands out, while a new one has none to compare.
 */
import type { Value } from '../../../src/domain/answers'
import type { CategoryNode, PickLink } from '../../../src/domain/desk'
import type { Fields } from '../../fields'
import { answer, type Call, type Handlers } from '../../handler'
import { categoriesWithin, type Category } from '../../world/goods/catalogues'
import { around, findCategory, removeCategory, saveCategory, type Shelves } from '../../world/goods/shelves'
import { categoriesFrom } from '../../world/owner/shops'
import { refuse } from '../../world/refusal'
import { formIn } from './form'
import { wholeIn } from './numbers'

/** Those of the mall, number 0, or of one of its merchants. */
interface ShopShelves extends Shelves {
  mch_id: number
}

/**
 * Starts from parent 0, the top, and goes down until a category has none beneath it. It relies on
 * the parents never forming a loop, as nothing here would stop it.
 */
const nodesWithin = (shelves: Shelves, parent = 0): CategoryNode[] =>
  categoriesWithin(shelves.categories, parent).map(({ id, name }) => ({
    value: id,
    label: name,
    children: nodesWithin(shelves, id),
  }))

const detail = (shelves: Shelves, category: Category) => ({
  id: category.id,
  name: category.name,
  sort: category.sort ?? 100,
  pic_url: category.picture,
  big_pic_url: category.bigPicture ?? '',
  advert_pic: category.advert?.picture ?? '',
  advert_url: category.advert?.url ?? '',
  advert_open_type: category.advert?.openType ?? '',
  advert_params: category.advert?.params ?? [],
  status: category.isOff ? '0' : '1',
  is_show: category.isHidden ? 0 : 1,
  parent_id: category.parent,
  parents: around(shelves, category).map(({ id, name, parent }) => ({ id, name, parent_id: parent })),
})

const GOODS_PAGE = '/pages/goods/goods'

/** A link to a goods names one that the mall has. */
function checkLink({ goods }: Call['world'], url: string, params: readonly Fields[]): void {
  // Without an 'id' parameter this is undefined, which matches no goods, so a link to the goods
  // page is then refused. Links to other pages aren't looked into.
  const id = params.find(({ text }) => text('key') === 'id')?.number('value')
  if (url === GOODS_PAGE && !goods.mall.goods.some((one) => one.id === id)) refuse('广告链接的商品不存在，请填写正确的商品编号')
}

/**
 * The merchant's number is part of the key, so categories with the same id in two shops have
 * separate editions.
 */
const markOf = ({ mch_id }: ShopShelves, id: number) => `category/${mch_id}/${id}`

function save(call: Call<{ form?: Value }>, shelves: ShopShelves) {
  const { world } = call
  const { number, text, records } = formIn(call)
  const name = text('name')
  // A missing id or 0 means a new category; any other must be found on these shelves, not on
  // another shop's.
  const known = number('id') ? findCategory(shelves, number('id')) : undefined
  // A known category is placed by the parent sent, a new one by its level: level 1 goes to the
  // top, level 2 needs a parent. A known one sent without a parent keeps the parent it has.
  const isWithin = known ? number('parent_id') : number('level') > 1
  const advert = { picture: text('advert_pic'), url: text('advert_url'), openType: text('advert_open_type') }
  const params = records('advert_params')
  checkLink(world, advert.url, params)
  // Nothing has been changed up to here or while this is put together, so a refused sort or an
  // unknown parent leaves the tree as it was. An advert is kept if it has a picture or a link, and
  // dropped with its parameters if it has neither.
  const plan: Omit<Category, 'id'> = {
    name,
    parent: isWithin ? findCategory(shelves, number('parent_id')).id : (known?.parent ?? 0),
    picture: text('pic_url') || `/img/ip/${name}.png`,
    bigPicture: text('big_pic_url'),
    sort: wholeIn(text('sort'), '排序', { empty: 0 }),
    isOff: text('status') === '0',
    isHidden: number('is_show', 1) === 0,
    advert: advert.picture || advert.url ? { ...advert, params: params.map(({ sent }) => sent) } : undefined,
  }
  if (known) world.editions.save(markOf(shelves, known.id), text('edition'), () => saveCategory(shelves, plan, known))
  else saveCategory(shelves, plan)
  return answer({ msg: '保存成功' })
}

const link = (name: string, value: string, params?: PickLink['params']): PickLink => ({
  name,
  value,
  open_type: 'navigate',
  params,
})

function edit(call: Call<{ id?: Value; form?: Value }>, shelves: ShopShelves) {
  if (call.method === 'POST') return save(call, shelves)
  const category = findCategory(shelves, call.number('id'))
  return { detail: { ...detail(shelves, category), edition: call.world.editions.mark(markOf(shelves, category.id)) } }
}

function destroy({ world, number }: Call<{ id: Value }>, shelves: Shelves) {
  removeCategory(shelves, findCategory(shelves, number('id')), world.endings)
  return answer({ msg: '删除成功' })
}

/** A merchant of the mall; what they sell lies in the mall's categories. */
function merchantIn({ world, number }: Call<{ mch_id: Value }>): ShopShelves {
  // The first condition skips a shop numbered 0, the mall itself. Without it a request with no
  // merchant could match the mall and edit its tree as a merchant's.
  const shop = world.shops.all.find(({ mch_id }) => mch_id && mch_id === number('mch_id')) ?? refuse('商家不存在')
  return { mch_id: shop.mch_id, from: categoriesFrom(shop.mch_id), categories: shop.categories, goods: [] }
}

const mallIn = ({ world }: Call): ShopShelves => {
  const { mall } = world.goods
  return {
    mch_id: 0,
    from: categoriesFrom(0),
    categories: mall.categories,
    // A getter, so the goods are looked up when they are needed. Should the mall's list be
    // replaced meanwhile, the new one is seen.
    get goods() {
      return mall.goods
    },
  }
}

export const merchantCategories = {
  // Gives the mall's tree even though a merchant's number is sent along; the merchant's own is in
  // `mch_cat`.
  cat: (call: Call<{ mch_id: Value }>) => ({ list: nodesWithin(mallIn(call)) }),
  mch_cat: (call: Call<{ mch_id: Value }>) => ({ list: nodesWithin(merchantIn(call)) }),
  mch_cat_edit: (call: Call<{ id?: Value; form?: Value; mch_id: Value }>) => edit(call, merchantIn(call)),
  mch_cat_destroy: (call: Call<{ id: Value; mch_id: Value }>) => destroy(call, merchantIn(call)),
} satisfies Handlers

export const categories = {
  cat: merchantCategories.cat,
  cat_edit: (call: Call<{ form?: Value; id?: Value; mch_id: Value }>) => edit(call, mallIn(call)),
  cat_destroy: (call: Call<{ id: Value; mch_id: Value }>) => destroy(call, mallIn(call)),
  // A fixed list. The goods link shares `GOODS_PAGE` with `checkLink`, so a changed path stays
  // recognised there.
  pick_link: () => ({
    list: {
      base: [
        link('首页', '/pages/home/index'),
        link('商品列表', '/pages/goods/list'),
        link('商品详情', GOODS_PAGE, [{ key: 'id', value: '', desc: '请填写商品编号', is_required: true, number: 'number' }]),
      ],
      order: [link('我的订单', '/pages/order/index/index')],
      marketing: [link('优惠券中心', '/pages/coupon/list/list')],
      plugin: [link('限时抢购', '/plugins/flashSale/index/index'), link('积分商城', '/plugins/integral_mall/index/index')],
      diy: [],
    },
  }),
} satisfies Handlers
