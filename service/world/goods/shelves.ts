import type { Endings } from '../endings'
import { refuse } from '../refusal'
import { categoriesWithin, type Category } from './catalogues'
import type { Goods } from './goods'

const DEEPEST = 3
const LONGEST_NAME = 16

/** The categories of the mall or of one of its merchants, and what lies in them. */
export interface Shelves {
  categories: Category[]
  readonly goods: readonly Goods[]
  /** The numbers of its categories begin above this. */
  from: number
}

export const findCategory = ({ categories }: Shelves, id: number): Category =>
  categories.find((one) => one.id === id) ?? refuse('分类不存在')

/** The wider categories around one, the nearest first. */
export function around(shelves: Shelves, { parent }: Pick<Category, 'parent'>): Category[] {
  if (!parent) return []
  const next = findCategory(shelves, parent)
  return [next, ...around(shelves, next)]
}

/** A category lies below another one now, and its goods go with it. */
function move(shelves: Shelves, moved: Category, plan: Omit<Category, 'id'>): void {
  const before = around(shelves, moved)
  Object.assign(moved, plan)
  for (const one of shelves.goods.filter(({ categories }) => categories.includes(moved.id))) {
    const own = shelves.categories.filter((entry) => one.categories.includes(entry.id) && !before.includes(entry))
    const all = new Set(own.flatMap((entry) => [entry, ...around(shelves, entry)]))
    one.categories = shelves.categories.filter((entry) => all.has(entry)).map(({ id }) => id)
  }
}

/** What the merchant makes of a category, or a new one. Everything is checked before anything changes. */
export function saveCategory(shelves: Shelves, plan: Omit<Category, 'id'>, known?: Category): void {
  if (!plan.name) refuse('分类名称不能为空')
  if (plan.name.length > LONGEST_NAME) refuse(`分类名称最多${LONGEST_NAME}个字`)
  const wider = around(shelves, plan)
  if (wider.length >= DEEPEST || (known && wider.includes(known))) refuse('请重新选择归属的分类')
  if (known && wider.length !== around(shelves, known).length) refuse('分类级别不能修改')
  if (known) move(shelves, known, plan)
  else shelves.categories.push({ ...plan, id: Math.max(shelves.from, ...shelves.categories.map(({ id }) => id)) + 1 })
}

/** Goods of a category that goes stay in its wider ones. */
export function removeCategory({ categories, goods }: Shelves, gone: Category, endings: Endings): void {
  if (categoriesWithin(categories, gone.id).length) refuse('请先删除该分类的下级分类')
  if (goods.some(({ categories: own }) => own.includes(gone.id) && own.length === 1)) refuse('该分类下还有商品')
  endings.ask('category', gone)()
  for (const one of goods) one.categories = one.categories.filter((id) => id !== gone.id)
  categories.splice(categories.indexOf(gone), 1)
}
