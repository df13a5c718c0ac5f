/*
 * Lists the fields of an address in the merchant's form. The type of the address decides between a
 * region to choose and a located place; exactly one of the two applies.
 */
import type { Field } from '@/composables/desk/fields'
import { is } from '@/domain/flags'
import { addressTypes, type Address } from '@/domain/parcels/address'
import { mobileIn } from '@/domain/typed'

/** Where couriers ride, only the door can change. */
const isLocated = ({ type }: Partial<Address>) => is(type, addressTypes.located)

export const addressFields: Field[] = [
  { kind: 'text', key: 'name', title: '收货人', required: true, most: 25, placeholder: '请输入收货人姓名' },
  {
    kind: 'text',
    key: 'mobile',
    title: '联系电话',
    required: true,
    placeholder: '请输入手机号码',
    // Stores what `mobileIn` makes of the typed text, not the text itself.
    take: (typed, address) => (address.mobile = mobileIn(typed)),
  },
  { kind: 'own', key: 'district_id', title: '所在地区', required: true, when: (address) => !isLocated(address) },
  { kind: 'own', key: 'location', title: '定位地址', when: isLocated },
  { kind: 'text', key: 'detail', title: '详细地址', required: true, most: 120, long: true, placeholder: '街道、楼牌号等' },
]
