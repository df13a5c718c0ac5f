/*
 * Asks for the recent wins and hands them to `useHomeBullets`, each with the colours of its
 * winner's level and a mark for the big tiers. A refusal gives undefined and an answer without
 * data an empty list, so the two stay distinguishable.
 */
import { useHomeBullets } from '@/composables/bullet-rounds'
import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import { isTier } from '@/domain/draws/tier'

export interface BulletComment {
  userLevel: number
  goods_alias: string
  show: number
  page_url: string
  memberPicUrl: string
  nickname: string
  memberName: string
  time_str: string
  content: string
  backgroundColor?: string
  boderColor?: string
  isBigShang?: boolean
  top?: string
}

const bigTiers = ['SP', 'First', 'Last', 'LastLast', 'Max', 'Happy']

/** From this member level on: the background's upper and lower colour, and the border. */
const levelLooks: [from: number, upper: string, lower: string, border: string][] = [
  [29, '', '', ''],
  [21, '146,175,255', '40,64,201', '#2840c9'],
  [16, '204,149,203', '138,74,210', '#8a4ad2'],
  [10, '204,151,151', '148,20,0', '#941400'],
  [6, '204,186,151', '150,120,50', '#967832'],
  [1, '224,224,224', '90,145,173', '#5a91ad'],
]

/**
 * The table runs from the highest level down and the first match counts: level 18 passes 29 and 21
 * and takes the row of 16. From 29 on the border is empty, so no colours are added; the same
 * happens below 1 or when the level is not a number, as no row matches.
 */
function levelLook(level: number) {
  const [, upper, lower, border] = levelLooks.find(([from]) => level >= from) ?? []
  return border ? { backgroundColor: `linear-gradient(rgba(${upper},.8), rgba(${lower},.8))`, boderColor: border } : {}
}

/** Recent wins, in the colours of their winners' levels. */
export const useRecentWins = () =>
  useHomeBullets<BulletComment>(async () => {
    const answer = await request({ url: api.question.homeBuyData })
    if (answer.code !== codes.ok) return undefined
    return (answer.data ?? []).map((win) => ({
      ...win,
      ...levelLook(Number(win.userLevel)),
      isBigShang: isTier(win.goods_alias, ...bigTiers),
    }))
  })
