/*
 * Keeps the requests of merchants, regional agents and community leaders in one list, filled from
 * the seeds below when it is created. Each starts out waiting. A decision is written onto the
 * request itself, and then the listeners are told in the order in which they signed up. Until then
 * an agent's region can still be exchanged.
 */
import { HOUR } from '../../../src/domain/dates'
import { applicationStates, agentLevels, applicationTypes, type RegionApplication } from '../../../src/domain/people/application'
import type { OrderAnswer } from '../../../src/domain/sales/desk-order'
import type { Env } from '../env'
import { districts } from '../parcels/districts'
import type { Account } from '../people/accounts'
import { refuse } from '../refusal'

/** The part of the country that an agent looks after. */
export type AgentRegion = Pick<RegionApplication, 'province' | 'city' | 'district'> & { level: number }

interface Common {
  id: number
  person: Account
  at: number
  state: number
  /** Why the shop says no. */
  remark: string
  realname: string
}

interface Merchant {
  type: typeof applicationTypes.merchant
  wechat: string
  scope: string
  districts: string
  address: string
  category: string
  answers: OrderAnswer[]
  /** What the shop keeps of the merchant's sales, in thousandths. */
  rate?: number
}
interface Agent {
  type: typeof applicationTypes.region
  region: AgentRegion
}
interface Leader {
  type: typeof applicationTypes.community
  community: string
  address: string
  answers: OrderAnswer[]
}

/**
 * The type field tells the three apart: only after checking it can code reach a field such as
 * region, as moveTo does.
 */
type Wish = Merchant | Agent | Leader
export type Application = Common & Wish

const FIRST_ID = 800_001

/**
 * Looks the names up in the tree of districts and keeps number and name of each match. The
 * province has to be in the tree, since its list is read without a check; cities and districts
 * that don't match are left out. Districts are sought under the first matching city only. Without
 * city names, as for a whole province, both lists are empty.
 */
function regionOf(level: number, province: string, city: string[] = [], district: string[] = []): AgentRegion {
  const named = (tree: typeof districts = [], names: string[]) => tree.filter(({ name }) => names.includes(name))
  const plain = (regions: typeof districts) => regions.map(({ id, name }) => ({ id, name }))
  const [found] = named(districts, [province])
  const cities = named(found.list, city)
  return { level, province: plain([found])[0], city: plain(cities), district: plain(named(cities[0]?.list, district)) }
}

const merchant = (wish: Omit<Merchant, 'type'>): Merchant => ({ type: applicationTypes.merchant, ...wish })
const agent = (...region: Parameters<typeof regionOf>): Agent => ({ type: applicationTypes.region, region: regionOf(...region) })
const leader = (wish: Omit<Leader, 'type'>): Leader => ({ type: applicationTypes.community, ...wish })

const seeds: [realname: string, wish: Wish][] = [
  [
    '陈知夏',
    merchant({
      wechat: 'zhixia_toys',
      scope: '潮玩手办',
      districts: '上海市 静安区',
      address: '南京西路1515号B1',
      category: '潮流玩具',
      answers: [
        { label: '店铺名称', value: '知夏的玩具橱窗' },
        { key: 'img_upload', label: '门店照片', value: ['/img/series/store-2-0.png', '/img/series/store-2-1.png'] },
      ],
    }),
  ],
  ['赵一鸣', agent(agentLevels.district, '上海市', ['上海市'], ['黄浦区', '徐汇区'])],
  [
    '孙婉',
    leader({ community: '世纪花园', address: '上海市浦东新区锦绣路1001弄', answers: [{ label: '社区户数', value: '约800户' }] }),
  ],
  ['吴悠', agent(agentLevels.city, '浙江省', ['杭州市', '宁波市'])],
  [
    '周楷',
    merchant({
      wechat: 'kai-models',
      scope: '模型周边',
      districts: '江苏省 苏州市',
      address: '观前街88号',
      category: '模型',
      answers: [{ label: '店铺名称', value: '' }],
    }),
  ],
  ['郑晚舟', agent(agentLevels.province, '广东省')],
]

/** Who wants to sell here, to look after a region, or to lead a community's orders. The shop decides once. */
export function createApplications({ now }: Env, { crowd }: { crowd: readonly Account[] }) {
  // Counts back from the end of the crowd, which must hold at least as many people as there are
  // seeds. The first seed gets number 800001, the last person and a time 7 hours ago; the sixth
  // gets 800006 and 42 hours ago. That puts the latest first without sorting.
  let all: Application[] = seeds.map(([realname, wish], index) => ({
    id: FIRST_ID + index,
    person: crowd[crowd.length - 1 - index],
    at: now() - (index + 1) * 7 * HOUR,
    state: applicationStates.waiting,
    remark: '',
    realname,
    ...wish,
  }))
  const listeners: ((application: Application) => void)[] = []

  return {
    /** The latest first. */
    all: (): Application[] => all,
    find: (wanted: number): Application => all.find(({ id }) => id === wanted) ?? refuse('申请不存在'),
    onDecided: (listener: (application: Application) => void): void => void listeners.push(listener),
    decide(application: Application, state: number, outcome: { remark?: string; rate?: number }): void {
      if (application.state !== applicationStates.waiting) refuse('该申请已被处理，请刷新列表')
      // Comes before the listeners, so they find the new state, remark and rate in place. An
      // outcome without a remark leaves the empty one.
      Object.assign(application, { state, ...outcome })
      for (const listener of listeners) listener(application)
    },
    /** The shop would rather have somebody look after another region. */
    moveTo(application: Application, region: AgentRegion): void {
      if (application.type !== applicationTypes.region || application.state !== applicationStates.waiting)
        return refuse('该申请不能修改')
      application.region = region
    },
    closeFor(person: Account): void {
      // Makes a new array, so a list that was handed out before keeps its entries.
      all = all.filter((application) => application.person !== person)
    },
  }
}
