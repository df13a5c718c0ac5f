import { useCascaderAreaData as provinces } from '@vant/area-data'
import type { Region } from '../../src/domain/address'

type Place = ReturnType<typeof provinces>[number]

/** The app's pickers start on the regions 2, 3 and 4. */
let lastId = 1

const number = ({ text, children }: Place): Region => ({
  id: ++lastId,
  name: text,
  ...(children && { list: children.map(number) }),
})

/** The provinces of China with their cities and districts, numbered from the top down. */
export const districts = provinces().map(number)

const after = (text: string, name: string) => (text.startsWith(name) ? text.slice(name.length).trimStart() : undefined)

/** People write "广西" for "广西壮族自治区" and "深圳" for "深圳市". */
const short = (name: string) => name.replace(/(特别行政区|(壮族|回族|维吾尔)?自治区|省|市)$/, '')

/** How a text may go on inside a region, whose name may also be left out. */
const inside = (text: string, { name }: Region) =>
  [text, after(text, name) ?? after(text, short(name))].filter((rest) => rest !== undefined)

/** Takes "广东省深圳市南山区科技园1号" apart; nothing when the district is missing or could be several. */
export function readRegions(text: string): { province: Region; city: Region; district: Region; detail: string } | undefined {
  const found = districts.flatMap((province) =>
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
  const named = ({ id, name }: Region) => ({ id, name })
  return { province: named(province), city: named(city), district: named(district), detail }
}
