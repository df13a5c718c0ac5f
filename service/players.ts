import { parseAddress, type Query } from '../src/kit/query'
import type { World } from './world/index'
import { boards, leads } from './world/messages'

const SECOND = 1000
/** How long friends take to open what they were sent. The first one is always on the phone. */
const LOOKS_AFTER = [0, 20 * SECOND, 60 * SECOND]

/** How long it takes until somebody draws again, more or less. */
const SHOPS_AFTER = 12 * 60 * SECOND

/** A series that never runs out. */
const ENDLESS = 3

/** Everybody has a free draw a day, and uses it when there is time. */
function turnDaily({ agenda, lottery, nineGrids, now, random }: World): void {
  const grid = nineGrids.grid(1)
  function planDay(): void {
    const [from, to] = [0, 24].map((hour) => new Date(now()).setHours(hour, 0, 0, 0))
    for (const person of lottery.visitors) agenda.at(from + random() * (to - from), () => void nineGrids.draw(person, grid))
    agenda.at(to, planDay)
  }
  planDay()
}

/** Some more friends come to a wall. */
function joinWall({ accounts, agenda, lottery, now, redPackets }: World, query: Query): void {
  const campaign = redPackets.campaign(Number(query.activity_id) || 0)
  const inviter = accounts.byId(Number(query.invite_user_id))
  for (const pause of LOOKS_AFTER)
    agenda.at(now() + pause, () => {
      const friend = lottery.visitors.find((person) => !redPackets.wallOf(person, campaign))
      if (!friend || !inviter || redPackets.isOver(campaign)) return
      if (redPackets.friendsOf(inviter, campaign).length < campaign.places - 1) redPackets.join(friend, campaign, inviter)
    })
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

/** Friends register, and begin to draw. */
function register(world: World, query: Query): void {
  const { accounts, agenda, invitations, lottery, now } = world
  const inviter = accounts.byId(Number(query.user_id))
  for (const pause of LOOKS_AFTER)
    agenda.at(now() + pause, () => {
      const nickname = strangers.find((name) => !accounts.all.some((account) => account.nickname === name))
      if (!nickname) return
      const friend = accounts.register({ nickname, mobile: '', isNew: true })
      invitations.welcome(friend, inviter, Number(query.invite_id))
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
  const [host] = lottery.visitors
  host.isAnchor = true
  const { code, until } = anchors.codeOf(host)
  const text = `主播“${host.nickname}”送您好友邀请码 ${code}，24小时内填写可领见面礼`
  const letter = { board: boards.activity, text, lead: leads.page, link: '/plugins/anchor_invite/index' }
  for (const person of accounts.all) if (person.password) messages.send(person, letter)
  agenda.at(until, () => tellCode(world))
}

/** Somebody draws every now and then, so that the day's rankings move. */
function goShopping({ agenda, lottery, now, random }: World): void {
  const goNext = () => agenda.at(now() + random() * 2 * SHOPS_AFTER, draw)
  function draw(): void {
    goNext()
    const box = lottery.boxes.openBox(lottery.boxes.seriesOf(ENDLESS))
    const person = lottery.visitors[Math.floor(random() * lottery.visitors.length)]
    lottery.buy(person, box, [1, 1, 3, 5, 10][Math.floor(random() * 5)])
  }
  goNext()
}

/** The other people of the shop take part in its campaigns, and follow invitations. */
export function letPeoplePlay(world: World): void {
  turnDaily(world)
  tellCode(world)
  goShopping(world)
  world.messenger.onSent((link) => {
    const { path, query } = parseAddress(link)
    const name = path.replace(/^\//, '')
    if (Object.hasOwn(invitations, name)) invitations[name](world, query)
  })
}
