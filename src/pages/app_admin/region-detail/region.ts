/*
 * Turns an agent's region into the lines of a form, and each choice into the fields to change. The
 * tree of regions supplies the options: provinces at the top, then the cities of the chosen
 * province, then the districts of the chosen city. A line's change returns only a patch, which the
 * caller has to merge, and a patch for a higher line empties the lower ones so that no city stays
 * under a foreign province.
 */
import { isSameId } from '@/domain/flags'
import type { Region } from '@/domain/parcels/address'
import { agentLevels, type Named, type RegionApplication } from '@/domain/people/application'

export type AgentRegion = Pick<RegionApplication, 'level' | 'province' | 'city' | 'district'>

export const levels: Named[] = [
  { id: agentLevels.province, name: '省代理' },
  { id: agentLevels.city, name: '市代理' },
  { id: agentLevels.district, name: '区/县代理' },
]

/** One line of the region: what it says, and what can be chosen for it. */
export interface RegionLine {
  label: string
  title: string
  text: string
  chosen: Named[]
  options: Named[]
  /** Several can be chosen. */
  many?: boolean
  /** What hangs on it is chosen anew. */
  change: (chosen: Named[]) => Partial<AgentRegion>
}

const namesOf = (regions: readonly Named[]) => regions.map(({ name }) => name).join('/')

/** The lines that a level has, in their order. */
export function regionLines({ level, province, city, district }: AgentRegion, tree: readonly Region[]): RegionLine[] {
  // The level is made a number because it is compared strictly with the ids of the levels.
  const isLevel = Number(level)
  // Yields the regions below the chosen one, found by id. With nothing chosen, or an id that the
  // tree lacks, there are no options.
  const inside = (regions: readonly Region[], one?: Named) =>
    (one && regions.find((region) => isSameId(region.id, one.id))?.list) ?? []
  const cities = inside(tree, province)
  const lines: RegionLine[] = [
    {
      label: '代理级别',
      title: '选择代理级别',
      options: levels,
      text: levels.find(({ id }) => id === isLevel)?.name ?? '',
      chosen: levels.filter(({ id }) => id === isLevel),
      // Choosing the same level again changes nothing. A new one keeps the province but drops the
      // cities, since several are allowed only for a city agent while the district line reads just
      // the first.
      change: ([{ id }]) => (id === isLevel ? {} : { level: id, city: [], district: [] }),
    },
    {
      label: '归属省',
      title: '选择省',
      options: [...tree],
      text: province.name,
      chosen: [province],
      change: ([chosen]) => (isSameId(chosen.id, province.id) ? {} : { province: chosen, city: [], district: [] }),
    },
    {
      label: '归属市',
      title: '选择市',
      options: cities,
      text: namesOf(city) || '请选择市',
      chosen: city,
      many: isLevel === agentLevels.city,
      // Cities are compared by their joined names, so confirming the same choice keeps the
      // districts.
      change: (chosen) => (namesOf(chosen) === namesOf(city) ? {} : { city: chosen, district: [] }),
    },
    {
      label: '代理区域',
      title: '选择区/县',
      options: inside(cities, city[0]),
      chosen: district,
      many: true,
      text: namesOf(district) || '请选择代理区域',
      change: (chosen) => ({ district: chosen }),
    },
  ]
  // A city agent has level 2 and so gets three lines: level, province and city.
  return lines.slice(0, isLevel === agentLevels.province ? 2 : isLevel + 1)
}
