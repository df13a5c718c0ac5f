import { rpx } from '../../kit/sizes'
import { plays } from './series'

export const GOLD = '#fbe382'
const PURPLE = '#c256ff'
const PINK = '#e255a7'

/** Tier names are written in several ways: "FLast" is "Flast", and "Safty" is "Safety". */
const plain = (tier: unknown) =>
  String(tier ?? '')
    .trim()
    .toLowerCase()
    .replace(/^safty$/, 'safety')

export const isTier = (tier: unknown, ...names: string[]): boolean => names.some((name) => plain(name) === plain(tier))

const shining = (colour: string, ...tiers: string[]) => tiers.map((tier): [string, string] => [plain(tier), colour])

const colours = new Map([
  ...shining(GOLD, 'Max', 'Happy', 'Flast', 'LLast', 'First', 'Last', 'LastLast'),
  ...shining(PURPLE, 'SP', 'A', 'B', 'C', 'D'),
  ...shining(PINK, 'Safety'),
])
const goodsPackColours = new Map(shining(PURPLE, 'SSR', 'UR'))

/** A glow of this colour, as the shadow of a card. */
export const glow = (colour: string): string =>
  Array(4)
    .fill(`0 0 ${rpx(15)} ${colour}`)
    .join(', ')

/** The colour of a glow; nothing for "none". */
export const glowColour = (shadow: string | undefined): string | undefined => /#\w+/.exec(shadow ?? '')?.[0]

/** How a prize of this tier glows: a shadow, or "none". Packs of goods know tiers of their own. */
export function tierGlow(tier: unknown, playId: number | string = ''): string {
  const colour = (Number(playId) === plays.goodsPacks ? goodsPackColours : colours).get(plain(tier))
  return colour ? glow(colour) : 'none'
}

/** The entry of a tier in a set of pictures named by tier. */
export function tierPicture(pictures: Record<string, any> | undefined, tier: unknown): string {
  const name = Object.keys(pictures ?? {}).find((key) => isTier(tier, key))
  return name ? String(pictures?.[name] ?? '') : ''
}

/** "A赏", whether the servers say "A" or "A赏". */
export function tierTitle({ kinds_name, kinds }: { kinds_name?: string; kinds?: string }): string {
  const name = kinds_name || kinds || ''
  return !name || name.endsWith('赏') ? name : `${name}赏`
}
