import type { CategoryNode } from '../../../src/domain/desk'
import { isRecord } from '../../../src/kit/query'
import { answer, type Call, type Handlers } from '../../handler'
import { refuse } from '../../world/refusal'
import { readJson } from '../../world/outside'
import { categoriesWithin, type Category } from '../../world/goods/catalogues'
import type { Goods } from '../../world/goods/goods'
import { categoriesFrom } from '../../world/owner/shops'

const DEEPEST = 3
const LONGEST_NAME = 16

/** The categories of the mall or of one of its merchants, and what lies in them. */
interface Shelves {
  mch_id: number
  categories: Category[]
  goods: readonly Goods[]
}

const nodesWithin = (shelves: Shelves, parent = 0): CategoryNode[] =>
  categoriesWithin(shelves.categories, parent).map(({ id, name }) => ({
    value: id,
    label: name,
    children: nodesWithin(shelves, id),
  }))

const find = ({ categories }: Shelves, id: number) => categories.find((one) => one.id === id) ?? refuse('分类不存在')

/** The wider categories around one, the nearest first. */
function around(shelves: Shelves, { parent }: Pick<Category, 'parent'>): Category[] {
  if (!parent) return []
  const next = find(shelves, parent)
  return [next, ...around(shelves, next)]
}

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

const word = (value: unknown) => (typeof value === 'string' ? value.trim() : '')

const markOf = ({ mch_id }: Shelves, id: number) => `category/${mch_id}/${id}`

/** A category lies below another one now, and its goods go with it. */
function move(shelves: Shelves, moved: Category, category: Category): void {
  const before = around(shelves, moved)
  Object.assign(moved, category)
  for (const one of shelves.goods.filter(({ categories }) => categories.includes(moved.id))) {
    const own = shelves.categories.filter((entry) => one.categories.includes(entry.id) && !before.includes(entry))
    const all = new Set(own.flatMap((entry) => [entry, ...around(shelves, entry)]))
    one.categories = shelves.categories.filter((entry) => all.has(entry)).map(({ id }) => id)
  }
}

/** Everything is checked before the category changes or comes to be. */
function save({ world, text }: Call, shelves: Shelves) {
  const form = readJson(text('form'))
  if (!isRecord(form)) refuse('保存失败，请重试')
  const name = word(form.name) || refuse('分类名称不能为空')
  if (name.length > LONGEST_NAME) refuse(`分类名称最多${LONGEST_NAME}个字`)
  const known = form.id ? find(shelves, Number(form.id)) : undefined
  const parent = known ? known.parent : Number(form.level) > 1 ? find(shelves, Number(form.parent_id)).id : 0
  const newParent = known && Number(form.parent_id) ? find(shelves, Number(form.parent_id)).id : parent
  const wider = around(shelves, { parent: newParent })
  if (wider.length >= DEEPEST || (known && wider.includes(known))) refuse('请重新选择归属的分类')
  if (known && wider.length !== around(shelves, known).length) refuse('分类级别不能修改')
  const advert = { picture: word(form.advert_pic), url: word(form.advert_url), openType: word(form.advert_open_type) }
  const category: Category = {
    id: known?.id ?? Math.max(categoriesFrom(shelves.mch_id), ...shelves.categories.map(({ id }) => id)) + 1,
    name,
    parent: newParent,
    picture: word(form.pic_url) || `/img/ip/${name}.png`,
    bigPicture: word(form.big_pic_url),
    sort: Math.trunc(Number(form.sort)) || 0,
    isOff: String(form.status) === '0',
    isHidden: Number(form.is_show) === 0,
    advert:
      advert.picture || advert.url
        ? { ...advert, params: Array.isArray(form.advert_params) ? form.advert_params : [] }
        : undefined,
  }
  if (known) world.editions.save(markOf(shelves, known.id), form.edition, () => move(shelves, known, category))
  else shelves.categories.push(category)
  return answer({ msg: '保存成功' })
}

const link = (name: string, value: string, params?: object[]) => ({ name, value, open_type: 'navigate', params })

function edit(call: Call, shelves: Shelves) {
  if (call.method === 'POST') return save(call, shelves)
  const category = find(shelves, call.number('id'))
  return { detail: { ...detail(shelves, category), edition: call.world.editions.mark(markOf(shelves, category.id)) } }
}

/** Goods of a category that goes stay in its wider ones. */
function destroy({ number }: Call, shelves: Shelves) {
  const { categories, goods } = shelves
  const gone = find(shelves, number('id'))
  if (categoriesWithin(categories, gone.id).length) refuse('请先删除该分类的下级分类')
  if (goods.some(({ categories: own }) => own.includes(gone.id) && own.length === 1)) refuse('该分类下还有商品')
  for (const one of goods) one.categories = one.categories.filter((id) => id !== gone.id)
  categories.splice(categories.indexOf(gone), 1)
  return answer({ msg: '删除成功' })
}

/** A merchant of the mall; what they sell lies in the mall's categories. */
function merchantIn({ world, number }: Call): Shelves {
  const shop = world.shops.all.find(({ mch_id }) => mch_id && mch_id === number('mch_id')) ?? refuse('商家不存在')
  return { mch_id: shop.mch_id, categories: shop.categories, goods: [] }
}

const mallIn = ({ world }: Call): Shelves => {
  const { mall } = world.goods
  return {
    mch_id: 0,
    categories: mall.categories,
    get goods() {
      return mall.goods
    },
  }
}

export const merchantCategories = {
  cat: (call) => ({ list: nodesWithin(mallIn(call)) }),
  mch_cat: (call) => ({ list: nodesWithin(merchantIn(call)) }),
  mch_cat_edit: (call) => edit(call, merchantIn(call)),
  mch_cat_destroy: (call) => destroy(call, merchantIn(call)),
} satisfies Handlers<'mch'>

export const categories = {
  cat: merchantCategories.cat,
  cat_edit: (call) => edit(call, mallIn(call)),
  cat_destroy: (call) => destroy(call, mallIn(call)),
  pick_link: () => ({
    list: {
      base: [
        link('首页', '/pages/home/index'),
        link('商品列表', '/pages/goods/list'),
        link('商品详情', '/pages/goods/goods', [
          { key: 'id', value: '', desc: '请填写商品编号', is_required: true, number: 'number' },
        ]),
      ],
      order: [link('我的订单', '/pages/order/index/index')],
      marketing: [link('优惠券中心', '/pages/coupon/give/give')],
      plugin: [link('限时抢购', '/plugins/flashSale/index/index'), link('积分商城', '/plugins/integral_mall/index/index')],
      diy: [],
    },
  }),
} satisfies Handlers<'app_admin'>
