import { parseAddress, type Query } from '../src/kit/query'
import type { World } from './world/index'

const SECOND = 1000
/** How long friends take to open what they were sent. The first one is always on the phone. */
const LOOKS_AFTER = [0, 20 * SECOND, 60 * SECOND]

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

const invitations: Record<string, (world: World, query: Query) => void> = {
  'plugins/fission/index/index': joinWall,
}

/** The other people of the shop take part in its campaigns, and follow invitations. */
export function letPeoplePlay(world: World): void {
  turnDaily(world)
  world.messenger.onSent((link) => {
    const { path, query } = parseAddress(link)
    const name = path.replace(/^\//, '')
    if (Object.hasOwn(invitations, name)) invitations[name](world, query)
  })
}
