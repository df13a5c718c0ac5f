import { inYuan } from '../../../src/domain/money'
import { answer, type Call, type Handlers } from '../../handler'
import { CHANGED, PIECES, type Chance } from '../../world/draws/synthesizer'
import { grouped } from '../../world/grouped'
import { refuse } from '../../world/refusal'
import { ownSeriesIn } from './boxes'

const shown = (chances: Chance[]) => chances.map(({ tier, share }) => ({ kinds: tier, probability: share / 100 }))

const materialsOf = ({ world, me }: Call) => world.lottery.synthesizer.materials(me())

export const synthesizer = {
  /** The series in which somebody has enough of one tier, that tier first. */
  compose_config(call) {
    return grouped(materialsOf(call), ({ series }) => series)
      .map(([series, pieces]) => ({
        series_id: series.id,
        series_name: series.name,
        goods_alias: grouped(pieces, ({ prize }) => prize.tier)
          .map(([goods_alias, { length: num }]) => ({ goods_alias, num }))
          .sort((one, other) => other.num - one.num),
      }))
      .filter(({ goods_alias: [most] }) => most.num >= PIECES)
  },
  my_compose_list(call) {
    const wanted = ownSeriesIn(call)
    const own = materialsOf(call).filter(({ series, prize }) => series === wanted && prize.tier === call.text('goods_alias'))
    return call.world.lottery.bag.alike(own).map(([goods_id, pieces]) => {
      const { tier, cover, name, value } = pieces[0].prize
      return { goods_id, goods_alias: tier, cover_pic: cover, name, cost_price: inYuan(value), num: pieces.length }
    })
  },
  review(call) {
    const goods = call.text('goods_id').split(',').map(Number)
    const { pieces, chances } = call.world.lottery.synthesizer.review(call.me(), ownSeriesIn(call), goods)
    return answer({ rules: shown(chances), data: pieces.map(({ id }) => id) })
  },
  /** What the app sends back only shows that it means the same prizes and chances. */
  start_compose({ world, me, text, data }) {
    const { synthesizer } = world.lottery
    const { pieces, chances } = synthesizer.forecastOf(me())
    const told = [text('rules'), JSON.stringify(data.user_bug_hot_list)]
    const meant = [shown(chances), pieces.map(({ id }) => id)].map((part) => JSON.stringify(part))
    if (told.join() !== meant.join()) refuse(CHANGED)
    const { prize } = synthesizer.start(me())
    return { kinds: prize.tier, name: prize.name, cover_pic: prize.cover, cost_price: inYuan(prize.value) }
  },
} satisfies Handlers<'blind_box'>
