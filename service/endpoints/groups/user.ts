/*
 * Answers what a person's own pages ask for: who they are, the personal centre with its menus,
 * head frames, delivery addresses and favourite goods. The handlers written here take the person
 * from me() and pass that account or its id to the stores in world; config reads account instead,
 * so it can answer when there is none. centreFor builds the banners and menus for config, while
 * ownInfo gives config and user_info the same record of the person. The handlers of compensations
 * are spread in first, so one of the same name written here would replace them.
 */
import type { Value } from '../../../src/domain/answers'
import { addressShown, addressTypes } from '../../../src/domain/parcels/address'
import { readJson } from '../../../src/kit/query'
import { answer, type Call, type Handlers } from '../../handler'
import { couponRecord } from '../../records/coupons'
import type { World } from '../../world/index'
import { menuEntry } from '../../world/owner/settings'
import { userInfo, type Account } from '../../world/people/accounts'
import { hasWechat } from '../../world/people/profiles'
import { refuse } from '../../world/refusal'
import { leadsOn } from '../adverts'
import { compensations } from '../compensations'
import { sold } from '../market-goods'
import { friendsGift } from './invite_new'

interface AddressForm {
  id: Value
  name: Value
  mobile: Value
  province_id: Value
  city_id: Value
  district_id: Value
  detail: Value
  /** One of `addressTypes`. */
  type: Value
  location: Value
  latitude: Value
  longitude: Value
  is_refund_address: Value
  page: Value
}

const isReturn = ({ number }: Call<{ is_refund_address?: Value }>) => number('is_refund_address') > 0

/** Saves a form that was posted, tells of one address by its id, or lists those of a type. */
function address(call: Call<Partial<AddressForm>>) {
  const { world, me, number, text, method, agree } = call
  const userId = me().id
  // Anything but the located type, a missing one included, counts as region.
  const type = number('type') === addressTypes.located ? addressTypes.located : addressTypes.region
  if (method === 'POST') {
    // Coordinates that are empty or not numbers become 0: Number('') is 0 already, and
    // Number('abc') is NaN, which the || turns into 0.
    const form = {
      name: text('name'),
      mobile: text('mobile'),
      ids: [text('province_id'), text('city_id'), text('district_id')],
      detail: text('detail'),
      type,
      location: text('location'),
      latitude: Number(text('latitude')) || 0,
      longitude: Number(text('longitude')) || 0,
    }
    const id = number('id')
    // An id means that a stored address is being changed. It is read before save, so agree gets
    // the address as it stood, not the new form.
    if (id) agree({ address: addressShown(world.addresses.get(userId, id)) })
    const saved = world.addresses.save(userId, id, form, isReturn(call))
    return answer<{}>({ data: saved })
  }
  if (number('id')) return { detail: world.addresses.get(userId, number('id')) }
  const all = world.addresses.of(userId, { type, isReturn: isReturn(call) })
  // Only located addresses are measured against the range; those of the region type pass
  // unmeasured. What fails goes into notInPointList, so an address that can't be served is still
  // shown to its owner instead of vanishing.
  const reachable = all.filter((entry) => entry.type === addressTypes.region || world.addresses.isInRange(entry))
  return { list: reachable, notInPointList: all.filter((entry) => !reachable.includes(entry)) }
}

const COUPONS = 4

/** What the shop's own people find before the ways of everybody. */
const forAdministrators = [
  menuEntry('管理后台', 'chart-blue', '/pages/app_admin/lottery-manage/index/index', 'app_admin'),
  menuEntry('订单核销', 'hash-blue', '/pages/order/clerk/clerk', 'app_admin'),
]
/** Whoever has sent prizes to others can still take some back. */
const forGivers = [menuEntry('转赠记录', 'share-green', '/plugins/transferInfo/index')]

function centreFor(call: Call) {
  const { account, world } = call
  const { user_center: centre } = world.settings
  // The setting holds its banners as JSON text. They are parsed, filtered by where they lead for
  // this caller, and turned into text again, because the centre's field stays a string.
  const banners = readJson<{ page_url: string }[]>(centre.invite_banner) ?? []
  const invite_banner = JSON.stringify(banners.filter(({ page_url }) => leadsOn(call, page_url)))
  // Without an account the && stops here, and transfers aren't asked about nobody.
  const hasGiven = account && world.lottery.transfers.of(account).length > 0
  const menus = [...(account?.isAdmin ? forAdministrators : []), ...centre.menus, ...(hasGiven ? forGivers : [])]
  // The two computed fields must follow the spread, or the raw settings would overwrite them.
  return { ...centre, invite_banner, menus }
}

const ownInfo = ({ anchors }: World, account: Account) => ({ ...userInfo(account), anchor_code: anchors.boundBy(account) })

export const user = {
  ...compensations,
  user_info({ world, me, number }: Call<{ welcomed?: Value }>) {
    // This comes before gifts are asked for, so that what was just acknowledged can count in the
    // same answer. The number must be the person's own id; another one acknowledges nothing.
    const account = me()
    // Answers get lost: whoever has been told says so when they ask next.
    if (number('welcomed') === account.id) world.newcomers.hasHeard(account)
    const news = world.newcomers
      .gifts(account)
      .map((kind) => ({ ...couponRecord(world.coupons.kind(kind)), share_type: COUPONS }))
    return {
      ...ownInfo(world, account),
      ...friendsGift(world, account),
      register: news.length ? { coupon_list: news } : undefined,
    }
  },
  is_new_user: ({ world, me }) => ({ is_new: world.newcomers.isNew(me()) ? 1 : 0 }),
  config(call: Call) {
    const { world, account } = call
    return {
      config: { user_center: centreFor(call) },
      user_info: account ? ownInfo(world, account) : null,
      has_openid: Number(account && hasWechat(account)),
    }
  },
  /** What isn't named stays: it may have been changed on another phone. */
  edit_info({ world, me, number }: Call<{ is_auto_pond?: Value; is_show_all_record?: Value }>) {
    const before = me().preferences
    // The stored preference is the fallback, and any number other than 1 is saved as 0. With both
    // stored as 1, sending only is_auto_pond=0 saves 0 and 1.
    const flag = (name: keyof typeof before) => (number(name, before[name]) === 1 ? 1 : 0)
    world.profiles.prefer(me(), { is_auto_pond: flag('is_auto_pond'), is_show_all_record: flag('is_show_all_record') })
  },
  // An account keeps the picture of its frame, not the id, so the one in use is found by comparing
  // pictures.
  userhead_frame_list: ({ world, me }) =>
    world.frames.of(me()).map(({ id, picture }) => ({ id, head_frame: picture, is_use: picture === me().headFrame ? 1 : 0 })),
  use_frame({ world, me, number }: Call<{ id: Value; is_use: Value }>) {
    if (number('is_use')) world.frames.wear(me(), number('id'))
    else world.frames.takeOff(me(), number('id'))
  },
  address,
  // Leaving out is_default means 1, so a bare id makes that address the default.
  address_default({ world, me, number }: Call<{ id: Value; is_default: Value; type: Value }>) {
    world.addresses.setDefault(me().id, number('id'), number('is_default', 1) === 1)
  },
  address_destroy({ world, me, number }: Call<{ id: Value }>) {
    world.addresses.remove(me().id, number('id'))
  },
  favorite_add({ world, me, number }: Call<{ goods_id: Value }>) {
    const account = me()
    // Only goods that are still sold can be added. Removing makes no such check, so favourites
    // that have left the shop can still be cleared away.
    const goods = sold(world, number('goods_id')) ?? refuse('该商品已删除或已下架')
    world.goods.favouritesOf(account.id).add(goods.id)
    return null
  },
  favorite_remove({ world, me, number }: Call<{ goods_id: Value }>) {
    world.goods.favouritesOf(me().id).remove(number('goods_id'))
    return null
  },
} satisfies Handlers
