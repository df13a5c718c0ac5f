import type { Edited } from '@/composables/desk/fields'
import { api } from '@/core/asking/api'
import type { Endpoint } from '@/domain/answers'
import type { CategoryNode } from '@/domain/desk'

type Owner = Pick<CategoryContext, 'mch_id'>

/** Whose categories a page works on: the shop's own, the mall's for one of its merchants, or that merchant's. */
export interface CategoryContext {
  name: 'platform' | 'mall' | 'merchant'
  mch_id: number
  /** Where the goods editor finds what was chosen. */
  key: string
  tree: Endpoint<{ list: CategoryNode[] }, unknown, Owner>
  /** Both the record and its saving. */
  edit: Endpoint<{ detail: Edited<'app_admin.cat_edit'> }, unknown, Owner & { id?: number; form?: string }, 'GET' | 'POST'>
  destroy: Endpoint<unknown, unknown, Owner & { id: CategoryNode['value'] }, 'POST'>
  color: string
  pale: string
}

const red = { color: '#ff4544', pale: '#ffecec' }

export function contextOf(mch_id: string | number = 0, type = ''): CategoryContext {
  const { app_admin, mch } = api
  const owner = Number(mch_id) || 0
  if (!owner)
    return {
      name: 'platform',
      mch_id: 0,
      key: 'goods_cat',
      color: '#446dfd',
      pale: '#ecf0ff',
      tree: app_admin.cat,
      edit: app_admin.cat_edit,
      destroy: app_admin.cat_destroy,
    }
  const own = { mch_id: owner, edit: mch.mch_cat_edit, destroy: mch.mch_cat_destroy, ...red }
  return type === 'mall'
    ? { name: 'mall', key: 'mch_goods_cat', tree: mch.cat, ...own }
    : { name: 'merchant', key: 'mch_goods_mch_cat', tree: mch.mch_cat, ...own }
}
