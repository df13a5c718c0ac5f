import { localDate, SECOND } from '../../src/domain/dates'
import type { Season } from '../world/campaigns/season'
import { openingHours } from '../world/draws/calendar'
import { bonusLimit, ownRules } from '../world/draws/own-rules'
import type { Prize } from '../world/draws/prizes'
import { plays, type Series } from '../world/draws/series'
import { grouped } from '../world/grouped'

const escaped = (text: string) => text.replace(/&/g, '&amp;').replace(/</g, '&lt;')

/** What people read before they draw: the merchant's words, or the series' own. Limits and opening hours are told in any case. */
export const rulesOf = (series: Series): string =>
  [
    series.rules || ownRules(series),
    series.rules && bonusLimit(series),
    series.hours && `本系列仅在${openingHours(series)}开抽。`,
  ]
    .filter(Boolean)
    .join('\n')
    .split('\n')
    .map((line) => `<p>${escaped(line)}</p>`)
    .join('')

/** For whoever gathers something in a campaign: it begins anew with the next one. */
export const seasonInWords = ({ to }: Pick<Season, 'to'>): string =>
  `本期活动的最后一天是${localDate(to - SECOND)}，下期从${localDate(to)}开始`

/** What is in a pack. */
export function packInWords({ name, pack, playId, prizes, pictures }: Series): string {
  const unit = playId === plays.cardPacks ? '张' : '件'
  const tiers = grouped(prizes, ({ tier }) => tier).map(([tier, own]) => `${tier} ${own.length}种`)
  const words = [name, `每包${pack}${unit}，共收录${prizes.length}种：${tiers.join('、')}`]
  return `<p><img src="${pictures.detail}" alt="" width="750" height="750"></p>${words.map((line) => `<p>${escaped(line)}</p>`).join('')}`
}

const materials: [sign: RegExp, text: string][] = [
  [/卡( |$)/, '300g铂金卡纸，附硬质卡砖'],
  [/抱枕|毛绒|绒毛/, '水晶超柔短毛绒，填充环保PP棉'],
  [/海报|明信片|贴纸|票/, '250g艺术纸，四色印刷'],
  [/杯/, '中温陶瓷，容量350ml，可机洗'],
  [/提袋/, '加厚帆布，35×40cm'],
]

/** What a prize is made of, for people who want to know more. */
export function prizeText({ name, cover }: Prize): string {
  const material = materials.find(([sign]) => sign.test(name))?.[1] ?? 'PVC、ABS，手工涂装，附独立包装盒'
  return `<p><img src="${cover}" alt="" width="750" height="750"></p><p>${name}</p><p>材质：${material}</p><p>官方正版授权，每件均有防伪标识。图片仅供参考，以实物为准。</p>`
}
