import { localDate } from '../../../src/domain/dates'
import type { Handlers } from '../../handler'
import { refuse } from '../../world/refusal'
import { districts } from '../../world/parcels/districts'
import { cardOrders } from '../electronic-cards'

/** Cards that people buy, and the bank cards that they pay with. */
export const card = {
  ...cardOrders,
  getDougongCity: () =>
    districts.map(({ id, name, list = [] }) => ({
      province_id: id,
      name,
      list: list.map((city) => ({ city_id: city.id, city_name: city.name })),
    })),
  createHuifuAccount({ world, me, text, number }) {
    const province = districts.find(({ id }) => id === number('prov_id'))
    if (!province?.list?.some(({ id }) => id === number('area_id'))) refuse('请选择地址')
    const form = {
      name: text('name'),
      idNumber: text('cert_no').toUpperCase(),
      validFrom: text('cert_begin_date'),
      validUntil: text('cert_validity_type') === '1' ? '' : text('cert_end_date') || refuse('请选择身份证结束日期'),
      number: text('card_no').replace(/\s/g, ''),
      mobile: text('mobile_no'),
    }
    world.bankCards.bind(me(), form, localDate(world.now()).replace(/-/g, ''))
    return '绑卡成功'
  },
} satisfies Handlers<'card'>
