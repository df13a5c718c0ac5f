/*
 * Shows people's applications for a region, a community or a merchant's place, moves an agent to
 * another region, and passes or refuses what was asked. `detail` hands out an edition mark with
 * the application, and both saving endpoints pass it to `world.editions.save` under the key from
 * `editionOf`, so an application has to be read before it is saved. Form values are checked ahead
 * of that call, and `refuse` ends the request at the first one that doesn't fit.
 */
import type { Value } from '../../../src/domain/answers'
import { localDateTime } from '../../../src/domain/dates'
import {
  agentLevels,
  applicationNames,
  applicationStates,
  applicationTypes,
  type CommunityApplication,
  type MchApplication,
  type Named,
  type RegionApplication,
} from '../../../src/domain/people/application'
import { lengthOf } from '../../../src/domain/typed'
import type { Fields } from '../../fields'
import { answer, pageOf, type Call, type Handlers } from '../../handler'
import type { World } from '../../world/index'
import type { AgentRegion, Application } from '../../world/owner/applications'
import { districts } from '../../world/parcels/districts'
import { refuse } from '../../world/refusal'
import { formIn } from './form'

const MOST_RATE = 1000
const LONGEST_REMARK = 200

/**
 * The one key for an application's edition. Reading and both ways of saving must share it, or
 * marks would be compared with those of something else.
 */
const editionOf = ({ id }: Application) => `application/${id}`

const common = ({ id, type, person, at, state, remark, realname }: Application) => ({
  id,
  type,
  status: state,
  created_at: localDateTime(at),
  realname,
  mobile: person.mobile,
  review_remark: remark,
  user: { user_id: person.id, nickname: person.nickname, userInfo: { avatar: person.avatar } },
})

function wishOf(application: Application) {
  if (application.type === applicationTypes.region) return application.region
  const { address, answers: form_data } = application
  if (application.type === applicationTypes.community) return { address, form_data, community: application.community }
  // With the other two types gone, this is a merchant's application. `rate ?? ''` below keeps a
  // rate of 0 visible and leaves only a missing one blank.
  const { wechat, scope, districts, category, person, rate } = application
  return {
    wechat,
    scope,
    districts,
    address,
    form_data,
    cat_name: category,
    service_mobile: person.mobile,
    transfer_rate: rate ?? '',
  }
}

const detail = (world: World, application: Application): MchApplication | RegionApplication | CommunityApplication => ({
  ...common(application),
  ...wishOf(application),
  edition: world.editions.mark(editionOf(application)),
})

/** The regions that were chosen, out of those that are there. */
function chosenOf(tree: typeof districts = [], sent: readonly Fields[]): typeof districts {
  // The ids of the tree are turned into numbers to match what `number` reads. Ids that the tree
  // lacks drop out silently, so callers check for an empty result.
  const ids = new Set(sent.map(({ number }) => number('id')))
  return tree.filter(({ id }) => ids.has(Number(id)))
}
const named = ({ id, name }: Named) => ({ id, name })

function regionIn({ number, record, records }: Fields): AgentRegion {
  const level = number('level')
  if (!(Object.values(agentLevels) as number[]).includes(level)) refuse('请选择代理级别')
  const [province] = chosenOf(districts, [record('province')])
  if (!province) refuse('请选择省')
  // Cities are looked up only within the chosen province, so one from elsewhere falls away. The
  // comparison needs the province level to be the lowest number.
  const cities = level > agentLevels.province ? chosenOf(province.list, records('city')) : []
  if (level > agentLevels.province && !cities.length) refuse('请选择市')
  // Districts come from the first city alone, which is why the next line refuses more than one
  // city at this level. The check for an empty list above has to come first, as `cities[0]` is
  // read here.
  const own = level === agentLevels.district ? chosenOf(cities[0].list, records('district')) : []
  if (level === agentLevels.district && (cities.length > 1 || !own.length)) refuse('请选择代理区域')
  return { level, province: named(province), city: cities.map(named), district: own.map(named) }
}

/** Who wants to become what in the shop, and what it says to them. */
export const applications = {
  review_list({ world, text, number }: Call<{ page: Value; status: Value; type: Value }>) {
    // Both are compared as text, so a state of 0 can be asked for: '0' counts as a filter, and
    // only an empty value lets everything through.
    const [type, status] = [text('type'), text('status')]
    const found = world.applications
      .all()
      .filter((one) => (!type || String(one.type) === type) && (!status || String(one.state) === status))
    return { list: pageOf(found, number('page', 1)).rows.map(common) }
  },

  review_detail(call: Call<{ form?: Value; id?: Value }>) {
    const { world, method, number } = call
    if (method !== 'POST') return { detail: detail(world, world.applications.find(number('id'))) }
    const form = formIn(call)
    const application = world.applications.find(form.number('id'))
    const region = regionIn(form)
    world.editions.save(editionOf(application), form.text('edition'), () => world.applications.moveTo(application, region))
    return answer({ msg: '修改成功' })
  },

  /** The application stands in `user_id`. */
  review_switch(call: Call<{ form: Value; status: Value; type: Value; user_id: Value }>) {
    const { world, number } = call
    const form = formIn(call, '提交失败，请重试')
    const application = world.applications.find(number('user_id'))
    const state = number('status')
    if (application.type !== number('type')) refuse('申请不存在')
    if (state !== applicationStates.passed && state !== applicationStates.refused) refuse('请选择处理结果')
    const remark = state === applicationStates.refused ? form.text('review_remark') : ''
    if (lengthOf(remark) > LONGEST_REMARK) refuse(`拒绝理由最多${LONGEST_REMARK}个字`)
    const passesMerchant = state === applicationStates.passed && application.type === applicationTypes.merchant
    // A blank rate becomes NaN, since `Number('')` would be 0 and pass as a real rate. '0' is a
    // non-empty text and stays 0.
    const rate = passesMerchant ? Number(form.text('transfer_rate') || NaN) : undefined
    // Written as a negated range because NaN fails every comparison: 0 and 1000 pass, while 1001,
    // -1 and NaN are refused.
    if (rate !== undefined && !(rate >= 0 && rate <= MOST_RATE)) refuse('请填写正确的手续费')
    world.editions.save(editionOf(application), form.text('edition'), () =>
      world.applications.decide(application, state, { remark, rate }),
    )
    return answer({ msg: `${applicationNames[application.type]}申请已${state === applicationStates.passed ? '通过' : '拒绝'}` })
  },
} satisfies Handlers
