import { nameIn } from '../typed'
import type { Region, RegionChoice } from './address'

const after = (text: string, name: string) => (text.startsWith(name) ? text.slice(name.length).trimStart() : undefined)

/** People write "广西" for "广西壮族自治区" and "深圳" for "深圳市". */
const short = (name: string) => name.replace(/(特别行政区|(壮族|回族|维吾尔)?自治区|省|市)$/, '')

/** How a text may go on inside a region, whose name may also be left out. */
const inside = (text: string, { name }: Region) =>
  [text, after(text, name) ?? after(text, short(name))].filter((rest) => rest !== undefined)

const named = ({ id, name }: Region) => ({ id, name })

export type ReadAddress = Required<RegionChoice> & { detail: string }

/** Takes "广东省深圳市南山区科技园1号" apart; nothing when the district is missing or could be several. */
export function readRegions(tree: readonly Region[], text: string): ReadAddress | undefined {
  const found = tree.flatMap((province) =>
    inside(text, province).flatMap((inProvince) =>
      (province.list ?? []).flatMap((city) =>
        inside(inProvince, city).flatMap((inCity) =>
          (city.list ?? []).flatMap((district) => {
            const detail = after(inCity, district.name)
            return detail === undefined ? [] : [{ province, city, district, detail }]
          }),
        ),
      ),
    ),
  )
  if (new Set(found.map(({ district }) => district.id)).size !== 1) return undefined
  const [{ province, city, district, detail }] = found
  return { province: named(province), city: named(city), district: named(district), detail }
}

export interface Recipient {
  name: string
  mobile: string
  /** Absent when the regions are not clear. */
  regions?: Required<RegionChoice>
  detail: string
}

const LABELS = /(收货人|收件人|姓名|联系电话|手机号码?|电话|所在地区|收货地址|详细地址|地址)\s*[:：]/g
const MOBILE = /(^|\D)(?:\+?86[\s-]?)?(1[3-9]\d)[\s-]?(\d{4})[\s-]?(\d{4})(?!\d)/
/** Couriers call mobile numbers only. */
const LANDLINE = /(^|\D)(?:\(0\d{2,3}\)|（0\d{2,3}）|0\d{2,3})[\s-]?\d{7,8}(?:[-转]\d{1,5})?(?!\d)/g
/** Longer names, such as 阿卜杜热西提·买买提艾力江, have their parts joined by a dot. */
const NAME = /^(?=.{2,25}$)\p{L}{1,12}(·\p{L}{1,12})*$/u

/** Finds receiver, number and address in a pasted text such as "林小满 13800000001 浙江省杭州市西湖区文三路478号". */
export function readRecipient(tree: readonly Region[], text: string): Recipient {
  const bare = text.replace(LABELS, ' ')
  const mobile = MOBILE.exec(bare)?.slice(2).join('') ?? ''
  const words = bare
    .replace(MOBILE, '$1 ')
    .replace(LANDLINE, '$1 ')
    .split(/[\s,，;；]+/)
    .filter(Boolean)

  // The name stands first or last: it is the one without which the rest is an address.
  const ends = [...new Set([0, words.length - 1])].filter((place) => NAME.test(nameIn(words[place] ?? '')))
  const readings = ends.map((place) => {
    const address = words.filter((_, index) => index !== place).join(' ')
    const read = readRegions(tree, address)
    return { name: nameIn(words[place]), mobile, regions: read, detail: read?.detail ?? address }
  })
  const nameless = readRegions(tree, words.join(' '))
  const best = readings.find(({ regions }) => regions) ?? (nameless ? undefined : readings[0])
  return best ?? { name: '', mobile, regions: nameless, detail: nameless?.detail ?? words.join(' ') }
}
