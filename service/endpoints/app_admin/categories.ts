import type { CategoryNode } from '../../../src/domain/desk'
import type { Handlers } from '../../handler'
import type { Catalogue } from '../../world/catalogues'

const nodesWithin = (mall: Catalogue, parent: number): CategoryNode[] =>
  mall.within(parent).map(({ id, name }) => ({ value: id, label: name, children: nodesWithin(mall, id) }))

export const categories = {
  cat: ({ world }) => ({ list: nodesWithin(world.goods.mall, 0) }),
} satisfies Handlers<'app_admin'>
