/*
 * Keeps everybody's addresses in memory, grouped by user id. Saving looks up the old entry if an
 * id is given, lets complete() check the form and work out regions and address line, and then
 * changes the stored address or adds a new one. Reading, changing and removing by id search only
 * the given user's entries. The seeds pass through the same save(), so they obey the same rules.
 */
import { addressLine, addressTypes, findRegions, isMobile, type Address } from '../../../src/domain/parcels/address'
import { readRegions } from '../../../src/domain/parcels/address-text'
import { lengthOf } from '../../../src/domain/typed'
import { addTo } from '../grouped'
import type { Account } from '../people/accounts'
import { leaveRoom } from '../people/limits'
import { isMisleading } from '../people/names'
import { refuse } from '../refusal'
import { districts } from './districts'
import { distance, places, shop } from './places'

export interface AddressForm {
  name: string
  mobile: string
  /** Province, city and district. */
  ids: (string | number)[]
  detail: string
  type: number
  /** The place on the map, of a located address. */
  location: string
  latitude: number
  longitude: number
}

interface Entry {
  /** Where the shop takes goods back; kept apart from a person's own addresses. */
  isReturn: boolean
  address: Address
}

const NAME_LENGTH = 25
const DETAIL_LENGTH = 120
/**
 * The one answer for an id that never existed, was removed or belongs to somebody else.
 */
const GONE = '该地址已被删除'

type Seed = [userId: number, name: string, mobile: string, region: string, detail: string]

const seeds: Seed[] = [
  [
    10_001,
    '爸爸妈妈家（工作日请放丰巢，周末在家）',
    '13900000012',
    '内蒙古自治区呼伦贝尔市鄂伦春自治旗',
    '阿里河镇向阳路中段林业局家属院3号楼2单元501室',
  ],
  [10_001, '林小满', '13800000001', '浙江省杭州市西湖区', '文三路478号华星时代广场A座1203'],
  [10_001, '林小满', '13800000001', '上海市徐汇区', '漕溪北路88号圣爱大厦2001室'],
  [10_003, '周掌柜', '13800000003', '上海市黄浦区', '人民大道200号'],
]

/** One within the reach of the shop's couriers, one beyond it. */
const located: [place: (typeof places)[number], detail: string][] = [
  [places[0], '北区办公楼18层'],
  [places[4], '西馆服务台'],
]

/** Everybody's shipping addresses. */
export function createAddresses() {
  const ofEach = new Map<number, Entry[]>()
  const entriesOf = (userId: number): readonly Entry[] => ofEach.get(userId) ?? []
  // Shared by all users and only counted up, so the number of a removed address isn't given out
  // again. Counting starts at 1, which leaves 0 free to mean a new address in save().
  let lastId = 0

  const regionIds = (text: string) => {
    const found = readRegions(districts, text)
    return found ? [found.province.id, found.city.id, found.district.id] : []
  }

  function find(userId: number, id: number): Entry {
    return entriesOf(userId).find(({ address }) => address.id === id) ?? refuse(GONE)
  }

  /** Checks everything before anything is kept. */
  function complete(form: AddressForm, byRegion: boolean): Omit<Address, 'id' | 'is_default'> {
    // The first failed check decides the message, since refuse() doesn't return.
    if (!form.name) refuse('请填写收货人')
    if (lengthOf(form.name) > NAME_LENGTH) refuse(`收货人不能超过${NAME_LENGTH}个字`)
    if (isMisleading(form.name)) refuse('收货人含有不能使用的字符，请修改')
    if (!isMobile(form.mobile)) refuse('请填写正确的联系电话')
    if (!byRegion && !form.location) refuse('请先定位地址')
    if (form.location.length > DETAIL_LENGTH) refuse(`定位地址不能超过${DETAIL_LENGTH}个字`)
    // A located address gets its regions from the text of its location; ids sent with the form are
    // ignored.
    const ids = byRegion ? form.ids : regionIds(form.location)
    const [province, city, district] = findRegions(districts, ids)
    if (byRegion && !district) refuse('请选择所在地区')
    if (!form.detail) refuse(byRegion ? '请填写详细地址' : '请填写门牌号')
    if (lengthOf(form.detail) > DETAIL_LENGTH) refuse(`详细地址不能超过${DETAIL_LENGTH}个字`)

    // Only an address by region must have a district. For a located one, a region that wasn't
    // recognised becomes an empty name here and the id 0 below.
    const names = [province, city, district].map((region) => region?.name ?? '')
    const place = {
      location: byRegion ? '' : form.location,
      province: names[0],
      city: names[1],
      district: names[2],
      detail: form.detail,
    }
    // The order matters: place and ids come after form, so they replace what was sent, and a
    // location sent along with an address by region is emptied.
    return {
      ...form,
      ...place,
      ids,
      province_id: Number(province?.id ?? 0),
      city_id: Number(city?.id ?? 0),
      district_id: Number(district?.id ?? 0),
      address: addressLine(place),
    }
  }

  const addresses = {
    complete,
    /** The default first, then the newest. Return addresses are of every type. */
    of: (userId: number, { type = addressTypes.region as number, isReturn = false } = {}): Address[] =>
      entriesOf(userId)
        .filter((entry) => entry.isReturn === isReturn)
        .map(({ address }) => address)
        .filter((address) => isReturn || address.type === type)
        .sort((one, other) => Number(other.is_default) - Number(one.is_default) || other.id - one.id),
    get: (userId: number, id: number): Address => find(userId, id).address,
    /** Where goods go as long as the person names no other address. */
    defaultOf: (userId: number): Address | undefined => addresses.of(userId).find(({ is_default }) => is_default),

    /** Id 0 adds a new one. A person's first address becomes the default. */
    save(userId: number, id: number, form: AddressForm, isReturn = false): Address {
      const old = id ? find(userId, id) : undefined
      // An existing entry keeps its kind; the isReturn argument counts only for a new one. Return
      // addresses are checked by region whatever their type.
      const record = complete(form, (old?.isReturn ?? isReturn) || form.type === addressTypes.region)
      // Changes the stored object itself, so whoever holds it sees the new values.
      if (old) return Object.assign(old.address, record)
      // Located and return addresses count towards this limit too.
      leaveRoom('addresses', entriesOf(userId).length)
      // Counted within its own kind: a return address doesn't take the default away from the
      // shipping addresses. A located address doesn't start as default.
      const isFirst = form.type === addressTypes.region && !addresses.of(userId, { isReturn }).length
      const address = { ...record, id: ++lastId, is_default: isFirst ? 1 : 0 }
      addTo(ofEach, userId, { isReturn, address })
      return address
    },
    remove(userId: number, id: number): void {
      const gone = find(userId, id)
      ofEach.set(
        userId,
        entriesOf(userId).filter((entry) => entry !== gone),
      )
    },
    forget: ({ id }: Account): void => void ofEach.delete(id),
    /** One address at most is the default. */
    setDefault(userId: number, id: number, isDefault: boolean): void {
      const { address, isReturn } = find(userId, id)
      // of() returns a new list but the stored objects, so this clears the flag in the book
      // itself, only among addresses of the same type and kind.
      for (const other of addresses.of(userId, { type: address.type, isReturn })) other.is_default = 0
      address.is_default = isDefault ? 1 : 0
    },
    /** Whether the shop's own couriers ride there. */
    isInRange: ({ latitude, longitude }: Address): boolean =>
      distance(shop, { latitude: Number(latitude), longitude: Number(longitude) }) <= shop.range,
  }

  // Each seed becomes the default in turn, so a user's last one stays it: user 10_001 gets the ids
  // 1, 2 and 3, and 3 is the default. A region that can't be read would make save() refuse and
  // stop the creation.
  for (const [userId, name, mobile, region, detail] of seeds) {
    const form = { name, mobile, ids: regionIds(region), detail, type: addressTypes.region }
    const { id } = addresses.save(userId, 0, { ...form, location: '', latitude: 0, longitude: 0 })
    addresses.setDefault(userId, id, true)
  }
  for (const [{ name, address, latitude, longitude }, detail] of located) {
    const form = { name: '林小满', mobile: '13800000001', ids: [], detail, type: addressTypes.located }
    addresses.save(10_001, 0, { ...form, location: `${address} ${name}`, latitude, longitude })
  }
  return addresses
}
