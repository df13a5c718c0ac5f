/*
 * Supplies what the app asks for around its pages: the category tree with settings, the identity
 * check, shop statuses and a ticker of recent purchases. The tree is built by recursion from
 * parent 0, and each level is filtered before it is turned into records. In the ticker, a draw
 * whose count is not above zero yields false instead of a record. The handlers keep no state and
 * read the world on each call.
 */
import type { Value } from '../../../src/domain/answers'
import { codes } from '../../../src/domain/api-response'
import { seriesAddress } from '../../../src/domain/draws/series'
import type { GoodsCategory } from '../../../src/domain/goods/goods'
import { defaultLimitUser } from '../../../src/domain/people/user'
import { linkTo, isRecord } from '../../../src/kit/query'
import type { Call, Handlers } from '../../handler'
import { ago } from '../../records/draws'
import { pagePlay } from '../../world/draws/series'
import type { Catalogue, Category } from '../../world/goods/catalogues'
import { firstOf } from '../../world/grouped'
import type { World } from '../../world/index'
import { refuse } from '../../world/refusal'

const RECENT = 10

/**
 * A category that is off or hidden is dropped before its children are looked up, so its whole
 * branch leaves the tree, even children that would be shown by themselves.
 */
const shownWithin = (mall: Catalogue, parent: number) => mall.within(parent).filter(({ isOff, isHidden }) => !isOff && !isHidden)

/** Where a category's picture leads, with what the merchant filled in for it. */
const advertOf = ({ advert }: Category): string =>
  linkTo(advert?.url ?? '', Object.fromEntries((advert?.params ?? []).filter(isRecord).map(({ key, value }) => [key, value])))

/**
 * The recursion stops at a category without visible children, which gets an empty `child` list, so
 * it relies on parent links that never form a loop. If two advert parameters share a key, the
 * later one wins in `advert_url`, because they pass through `Object.fromEntries`.
 */
const categoriesWithin = (world: World, parent: number): GoodsCategory[] =>
  shownWithin(world.goods.mall, parent).map((category) => ({
    id: category.id,
    name: category.name,
    pic_url: category.picture,
    big_pic_url: category.bigPicture || `/img/banner/${category.name}.png`,
    advert_pic: category.advert?.picture ?? '',
    advert_url: advertOf(category),
    child: categoriesWithin(world, category.id),
  }))

export const index = {
  /** What the mall's pages begin with. */
  config: ({ world }: Call<{ appid?: Value }>) => ({
    cat_list: categoriesWithin(world, 0),
    setting: world.settings.funcSetting,
    plugin: world.settings.plugin,
  }),
  new_config: (_: Call<{ appid: Value }>) => defaultLimitUser(),
  /** Whoever has not proven who they are is asked to. */
  checkIdentityCard: ({ me }: Call<{ app_id: Value }>) => (me().realName ? null : refuse('请先完成实名认证', codes.realName)),
  /** Code 0 lets the app offer the partner's mini program. */
  mode: () => null,
  status: ({ world, numbers }: Call<{ mch_id_list?: Value }>) => world.shops.statusOf(numbers('mch_id_list')),
  /** What people bought last. */
  buy_data: ({ world }) =>
    firstOf(
      RECENT,
      world.lottery.draws.latest(),
      ({ id, at, person, series, count }) =>
        count > 0 && {
          id,
          avatar: person.avatar,
          nickname: person.nickname,
          time: ago(at, world.now()),
          name: series.name,
          num: count,
          page_url: seriesAddress({ id: series.id, playId: pagePlay(series) }),
        },
    ),
} satisfies Handlers
