/*
 * Answers the general questions of the mall's pages: settings with the category tree, the identity
 * check, the state of shops and the latest purchases. The tree is built by categoriesWithin, which
 * calls itself for the children of each category that shownWithin lets through. The other handlers
 * stand alone and mostly reshape what world holds.
 */
import { codes } from '../../src/domain/api-response'
import { readJson } from '../../src/kit/query'
import { seriesAddress } from '../../src/domain/series'
import { defaultLimitUser } from '../../src/domain/user'
import type { GoodsCategory } from '../../src/domain/goods'
import type { Handlers } from '../handler'
import type { Catalogue } from '../world/catalogues'
import type { World } from '../world/index'
import { refuse } from '../refusal'
import { ago } from '../records/draws'

/**
 * With twelve draws that count, buy_data keeps the last ten of the list and turns them round: the
 * twelfth comes first, the third last.
 */
const RECENT = 10

/**
 * A category that is off or hidden takes its whole branch with it, since children are reached only
 * through their parent.
 */
const shownWithin = (mall: Catalogue, parent: number) => mall.within(parent).filter(({ isOff, isHidden }) => !isOff && !isHidden)

/**
 * The descent ends where a category has no shown children and child is an empty list. The data
 * must hold no loops, or it would never end.
 */
const categoriesWithin = (world: World, parent: number): GoodsCategory[] =>
  shownWithin(world.goods.mall, parent).map(({ id, name, picture, bigPicture, advert }) => ({
    id,
    name,
    pic_url: picture,
    big_pic_url: bigPicture || `/img/banner/${name}.png`,
    advert_pic: advert?.picture ?? '',
    advert_url: advert?.url ?? '',
    child: categoriesWithin(world, id),
  }))

export const index = {
  /** What the mall's pages begin with. */
  config: ({ world }) => ({
    cat_list: categoriesWithin(world, 0),
    setting: world.settings.funcSetting,
    plugin: world.settings.plugin,
  }),
  new_config: () => defaultLimitUser(),
  /** Whoever has not proven who they are is asked to. */
  checkIdentityCard: ({ me }) => (me().realName ? null : refuse('请先完成实名认证', codes.realName)),
  /** Code 0 lets the app offer the partner's mini program. */
  mode: () => null,
  status({ world, text }) {
    const merchants = readJson(text('mch_id_list'))
    // Text that doesn't parse to an array is treated as an empty list of shops.
    return world.shops.statusOf(Array.isArray(merchants) ? merchants.map(Number) : [])
  },
  /** What people bought last. */
  buy_data: ({ world }) =>
    world.lottery.draws
      .all()
      .filter(({ count }) => count > 0)
      .slice(-RECENT)
      .reverse()
      .map(({ id, at, person, series, count }) => ({
        id,
        avatar: person.avatar,
        nickname: person.nickname,
        time: ago(at, world.now()),
        name: series.name,
        num: count,
        page_url: seriesAddress({ id: series.id, playId: series.playId }),
      })),
} satisfies Handlers<'index'>
