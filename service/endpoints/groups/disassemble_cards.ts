import { localDateTime } from '../../../src/domain/dates'
import { couponTypes } from '../../../src/domain/sales/coupon'
import type { Handlers } from '../../handler'
import { advancementMaterials } from '../advancement'
import { packs } from '../draws/packs'
import { frontGoods } from '../shop-front'

export const disassemble_cards = {
  ...packs,
  ...advancementMaterials,
  ...frontGoods,
  postageCoupon: ({ world, me }) =>
    world.coupons
      .of(me().id)
      .filter((held) => held.kind.type === couponTypes.postage && world.coupons.isUsable(held))
      .map(({ id, kind, end }) => ({ id, name: kind.name, end_time: localDateTime(end) })),
} satisfies Handlers<'disassemble_cards'>
