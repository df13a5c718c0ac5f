/*
 * Makes quiz questions out of numbers, weekdays, heights and emoji instead of taking them from a
 * list. `puzzles` draws different makers from `kinds` and hands them one set of dice, so all
 * chance comes from the `random` passed in and the same sequence gives the same puzzles. The
 * makers that count or calculate end in `sum`, which sets wrong numbers around the right one; the
 * others take their wrong answers from the names or days left over.
 */
import type { Question } from './questions'

type Puzzle = Pick<Question, 'question' | 'right' | 'wrong'>

const heroes = ['云朵兔', '甜梦熊', '泡芙狐', '海盐企鹅', '花园小鹿', '薄荷恐龙', '雨天青蛙', '奶油幽灵']
const days = ['一', '二', '三', '四', '五', '六', '日']
const WRONG = 3

function createDice(random: () => number) {
  const upTo = (count: number): number => Math.floor(random() * count)
  const between = (low: number, high: number): number => low + upTo(high - low + 1)
  // Draws without putting back, from a copy, so the list itself stays whole. Asking for as many as
  // there are shuffles them; asking for more would give undefined at the end.
  const some = <T>(list: readonly T[], count: number): T[] => {
    const left = [...list]
    return Array.from({ length: count }, () => left.splice(upTo(left.length), 1)[0])
  }
  /** A number among others that somebody comes to who has slipped. */
  const sum = (question: string, right: number, unit: string, slips: readonly number[]): Puzzle => {
    // Three wrong values must be left after doubles and values below 1 are gone. For a coupon of
    // 10 the slips are 10, 5 and 10: a right 60 still leaves 70, 50, 65 and 55. A right 1 with
    // slips 1, 2 and 3 leaves just 2, 3 and 4.
    const others = [...new Set(slips.flatMap((slip) => [right + slip, right - slip]))].filter((value) => value > 0)
    return { question, right: `${right}${unit}`, wrong: some(others, WRONG).map((value) => `${value}${unit}`) }
  }
  return { between, some, sum, pick: <T>(list: readonly T[]): T => list[upTo(list.length)] }
}
type Dice = ReturnType<typeof createDice>

const kinds: ((dice: Dice) => Puzzle)[] = [
  ({ between, pick, sum }) => {
    const [price, count] = [pick([19, 25, 29, 35, 39, 45, 49, 59, 69]), between(3, 6)]
    return sum(`一抽${price}元，连抽${count}发，一共多少元？`, price * count, '元', [price, 10, 5])
  },
  ({ between, sum }) => {
    const [price, points] = [between(30, 99), between(3, 25) * 100]
    return sum(`${price}元的订单用${points}积分抵扣，还要付多少元？`, price - points / 100, '元', [1, 2, 10])
  },
  ({ between, pick, sum }) => {
    const [least, off] = pick([
      [99, 20],
      [80, 15],
      [50, 10],
      [199, 30],
    ])
    const price = between(least, least + 40)
    return sum(`${price}元的订单用一张“满${least}减${off}”的券，还要付多少元？`, price - off, '元', [off, 5, 10])
  },
  ({ between, pick, sum }) => {
    const [pieces, found] = [pick([20, 25, 50]), between(2, 7)]
    // The sizes all divide 100, so the percentage stays whole: 3 of 25 pieces make 4 * 3 = 12.
    const right = (100 / pieces) * found
    return sum(`一箱${pieces}件赏品里有${found}件A赏，第一抽就抽中A赏的概率是多少？`, right, '%', [100 / pieces, 10, 3])
  },
  ({ between, some }) => {
    const [today, later] = [between(0, 6), between(2, 20)]
    // Index 5 and ten days later give 15 % 7 = 1, which is 二. After 7 or 14 days it is today's
    // name again.
    const right = days[(today + later) % 7]
    const wrong = some(
      days.filter((day) => day !== right),
      WRONG,
    )
    return {
      question: `今天是星期${days[today]}，再过${later}天是星期几？`,
      right: `星期${right}`,
      wrong: wrong.map((day) => `星期${day}`),
    }
  },
  ({ pick, some }) => {
    const [first, second, third, fourth] = some(heroes, 4)
    // Drawing all three facts only mixes their order; the chain from tallest to shortest still
    // holds.
    const facts = some([`${first}比${second}高`, `${second}比${third}高`, `${third}比${fourth}高`], 3).join('，')
    const [end, right] = pick([
      ['最高', first],
      ['最矮', fourth],
      ['第二高', second],
    ])
    return { question: `${facts}，谁${end}？`, right, wrong: [first, second, third, fourth].filter((one) => one !== right) }
  },
  ({ between, some, pick, sum }) => {
    const [wanted, ...others] = some(['🐰', '🐻', '🦊', '🐧', '🐸'], 3)
    // Listed twice among four, the wanted one takes about half of the places.
    const row = Array.from({ length: between(11, 15) }, () => pick([wanted, wanted, ...others]))
    row[0] = wanted
    const count = row.filter((one) => one === wanted).length
    return sum(`${row.join('')} 里有几只${wanted}？`, count, '只', [1, 2, 3])
  },
  ({ between, sum }) => {
    const [hour, minute, pause] = [between(9, 20), between(10, 55), between(15, 95)]
    // Minutes since midnight. The latest start, 20:55, plus 95 minutes is 22:30, so the clock
    // never has to wrap round.
    const at = hour * 60 + minute + pause
    const clock = (minutes: number) => `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`
    return sum(`现在是${clock(hour * 60 + minute)}，${clock(at)}开售，还要等多少分钟？`, pause, '分钟', [5, 10, 60])
  },
]

/** Questions that nobody has been asked before, each of another kind. */
export function puzzles(count: number, random: () => number): Puzzle[] {
  const dice = createDice(random)
  // There are eight kinds, and `count` may not exceed that, or an undefined maker would be called.
  return dice.some(kinds, count).map((make) => make(dice))
}
