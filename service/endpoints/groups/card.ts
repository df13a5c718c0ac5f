/*
 * Joins the handlers for orders of electronic cards with those for binding a bank card. For the
 * latter, the app gets provinces with their cities and sends the ids of the chosen ones back.
 */
import type { Value } from '../../../src/domain/answers'
import type { Call, Handlers } from '../../handler'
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
  createHuifuAccount({
    world,
    me,
    text,
    number,
  }: Call<{
    area_id: Value
    card_no: Value
    cert_begin_date: Value
    cert_end_date: Value
    cert_no: Value
    cert_validity_type: Value
    mobile_no: Value
    name: Value
    prov_id: Value
  }>) {
    // Spaces are taken out of the card number, so '1234 5678' becomes '12345678', and letters in
    // the id number are raised to capitals. A validity type of '1' leaves validUntil undefined,
    // whatever end date was sent.
    world.bankCards.bind(me(), {
      province: number('prov_id'),
      city: number('area_id'),
      name: text('name'),
      idNumber: text('cert_no').toUpperCase(),
      validFrom: text('cert_begin_date'),
      validUntil: text('cert_validity_type') === '1' ? undefined : text('cert_end_date'),
      number: text('card_no').replace(/\s/g, ''),
      mobile: text('mobile_no'),
    })
    return '绑卡成功'
  },
} satisfies Handlers
