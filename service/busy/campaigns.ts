import { MINUTE, SECOND, dayStart } from '../../src/domain/dates'
import { linkTo, parseAddress, type Query } from '../../src/kit/query'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'
import { boards, leads } from '../world/people/messages'
import { newNumber } from '../world/secrets'

/** How long friends take to open what they were sent. The first one is always on the phone. */
const LOOKS_AFTER = [0, 20 * SECOND, 60 * SECOND]
/** How long they take to register: whoever was really sent an invitation is the first to accept it. */
const REGISTERS_AFTER = [5 * MINUTE, 12 * MINUTE, 30 * MINUTE]

/** A series that never runs out. */
const ENDLESS = 3

/** Everybody has a free draw a day, and uses it when there is time. */
function turnDaily({ agenda, lottery, nineGrids, now, random }: World): void {
  const grid = nineGrids.grid(1)
  function planDay(): void {
    const [from, to] = [dayStart(now()), dayStart(now(), 1)]
    for (const person of lottery.crowd) agenda.at(from + random() * (to - from), () => void nineGrids.draw(person, grid))
  }
  planDay()
  agenda.daily(planDay)
}

/** People whom the collector knows, and who have never been here. */
const strangers = [
  '小雨点',
  '阿喵的铲屎官',
  '多多',
  '北岛以北',
  '桃子味的风',
  '一只小熊猫',
  '老周',
  '夏天的尾巴',
  '柚子茶',
  '阿凯',
]

/** Somebody new by one of these names, perhaps by an invitation; nobody when all of them have come. */
function newcomer({ accounts, newcomers }: World, names: readonly string[], by?: Account, campaign = 0): Account | undefined {
  const nickname = names.find((name) => !accounts.all.some((account) => account.nickname === name))
  if (nickname === undefined) return undefined
  return newcomers.arrive({ nickname, mobile: `199${String(newNumber()).slice(-8)}` }, { by, campaign })
}

/** Some more friends come to a wall. Where everybody in the shop has a wall, people come who are new. */
function joinWall(world: World, query: Query): void {
  const { accounts, agenda, lottery, now, redPackets } = world
  const campaign = redPackets.campaign(Number(query.activity_id) || 0)
  const inviter = accounts.byId(Number(query.invite_user_id))
  const others = strangers.map((name) => `${name}的朋友`)
  for (const pause of LOOKS_AFTER)
    agenda.at(now() + pause, () => {
      if (!inviter || redPackets.isOver(campaign)) return
      if (redPackets.friendsOf(inviter, campaign).length >= campaign.places - 1) return
      const friend = lottery.crowd.find((person) => !redPackets.wallOf(person, campaign)) ?? newcomer(world, others)
      if (friend) redPackets.join(friend, campaign, inviter)
    })
}

/** Friends register, and begin to draw. */
function register(world: World, query: Query): void {
  const { accounts, agenda, lottery, now } = world
  const inviter = accounts.byId(Number(query.user_id))
  for (const pause of REGISTERS_AFTER)
    agenda.at(now() + pause, () => {
      const friend = newcomer(world, strangers, inviter, Number(query.invite_id))
      if (!friend) return
      const box = lottery.boxes.openBox(lottery.boxes.seriesOf(ENDLESS))
      for (const count of [1, 3]) agenda.at(now() + count * 10 * SECOND, () => lottery.buy(friend, box, count))
    })
}

const invitations: Record<string, (world: World, query: Query) => void> = {
  'plugins/fission/index/index': joinWall,
  'plugins/invite_new/invite-detail/invite-detail': register,
}

/** Somebody hosts a live room, and tells everybody their code, each day's anew. */
function tellCode(world: World): void {
  const { accounts, agenda, anchors, lottery, messages } = world
  const [host] = lottery.crowd
  anchors.appoint(host)
  const { code, until } = anchors.codeOf(host)
  const text = `主播“${host.nickname}”送您好友邀请码 ${code}，24小时内填写可领见面礼`
  const letter = { board: boards.activity, text, lead: leads.page, link: '/plugins/anchor_invite/index' }
  agenda.at(until, () => tellCode(world))
  // Everybody can bind one.
  for (const person of accounts.all) if (person.password && !anchors.boundBy(person)) messages.renew(person, letter)
}

/** The collector has been to an event, and brought a printed voucher home. */
function handOutVoucher({ accounts, messages, vouchers }: World): void {
  const linkNow = () => {
    const { path, data } = vouchers.pageOf(vouchers.all[0])
    return linkTo(`/${path}`, data)
  }
  const text = '感谢参加线下活动！这是您的礼品兑换券，可免费领取一件商品'
  messages.send(accounts.all[0], { board: boards.activity, text, lead: leads.page, linkNow })
}

/** The other people of the shop take part in its campaigns, and follow invitations. */
export function letCrowdPlay(world: World): void {
  turnDaily(world)
  tellCode(world)
  handOutVoucher(world)
  world.messenger.onSent((link) => {
    const { path, query } = parseAddress(link)
    const name = path.replace(/^\//, '')
    if (Object.hasOwn(invitations, name)) invitations[name](world, query)
  })
}
