import { codes, type ApiResponse } from '../../src/domain/api-response'
import { HOUR } from '../../src/domain/dates'
import type { EndpointName } from '../../src/domain/endpoints'
import { openShop, seededDice } from '../test-shop'
import type { World } from '../world/index'
import type { Account } from '../world/people/accounts'

/** The price that a page names when something is ordered there. */
interface Seen {
  total?: string
  parts?: Record<string, string>
}

/** Whose phones there are; the last two belong to one person. */
export const people = ['collector', 'newcomer', 'owner', 'large', 'small'] as const
export type Who = (typeof people)[number]

/** One answer in so many gets lost. */
const LOST = 6

const withoutOrder = ({ order, ...answer }: ApiResponse) => JSON.stringify([answer, order?.no])

/** Nobody has to be asked any more who they are, and where they live. */
function moveIn({ accounts, addresses, books }: World, person: Account): void {
  const { id, mobile, nickname: name } = person
  if (!person.realName) accounts.identify(person, { realName: name, cardNo: `card of ${mobile}` })
  if (addresses.defaultOf(id)) return
  const region = { ids: [2, 3, 4], type: 0, location: '', latitude: 0, longitude: 0 }
  addresses.save(id, 0, { name, mobile, detail: '文三路1号', ...region })
  books.open(person, { points: 5000, beans: 50_000, cash: 50_000 })
}

/** A shop, the people in it and their phones, with a network that has bad days. All of it falls as the dice do. */
export function openSeason({ busy = false } = {}) {
  let dice = seededDice()
  const shop = openShop({ busy, random: () => dice() })
  const { world, time } = shop
  for (const person of world.accounts.all) moveIn(world, person)
  const pick = <T>(from: readonly T[]): T => from[Math.floor(dice() * from.length)]
  const oneIn = (count: number) => dice() * count < 1

  /** What was asked and answered, for whoever has to find out what went wrong. */
  const story: string[] = []
  /** Counts whatever changes for anybody. */
  let changes = 0
  for (const hear of [world.books.onEntry, world.journal.onDeed, world.lottery.bag.onTaken, world.sales.onChange])
    hear(() => void changes++)
  const state = () => `${changes}/${world.bank.taken()}`

  let attempts = 0
  /** The life of one of them: what they see, and what they can do. */
  function lifeOf(name: Who) {
    const person = world.accounts.all[people.indexOf(name)]

    async function send(endpoint: EndpointName, data: object, how: object): Promise<ApiResponse> {
      const answer = await shop.ask(endpoint, data, { as: person, phone: `phone of ${name}`, ...how })
      story.push(`${name} ${endpoint} ${JSON.stringify(data)} → ${answer.code} ${answer.msg ?? ''}`)
      return answer
    }

    return {
      ...shop,
      person,
      pick,
      oneIn,

      /** What a page shows; nothing where it is refused. */
      async sees(endpoint: EndpointName, data: object = {}): Promise<any> {
        const answer = await send(endpoint, data, {})
        return answer.code === codes.ok ? (answer.data ?? answer) : undefined
      },

      /** What is done by a tap, at the price that was seen. Some answers get lost: then the phone asks again, or what became of it. */
      async does(endpoint: EndpointName, data: object = {}, seen: Seen = {}): Promise<ApiResponse> {
        const attempt = `${time.now}-${++attempts}`
        const first = await send(endpoint, data, { ...seen, attempt })
        if (!oneIn(LOST)) return first
        const before = state()
        const again = await send(endpoint, data, { ...seen, attempt, headers: oneIn(2) ? { 'X-Recall': '1' } : {} })
        if (withoutOrder(again) !== withoutOrder(first))
          throw new Error(`${endpoint} tells something else when it is asked again`)
        if (state() !== before) throw new Error(`${endpoint} does something when it is asked again`)
        return again
      },

      /** In the phone's cashier: some come too late, some think better of it. */
      async pays(bill: string): Promise<void> {
        if (oneIn(8)) return
        if (oneIn(8)) time.now += HOUR
        const request = new Request('http://shop/phone/pay', { method: 'POST', body: JSON.stringify({ order: bill }) })
        await shop.service.fetch(request)
      },
    }
  }

  return {
    ...shop,
    story,
    lifeOf,
    /** From here on the dice fall as this seed wants, whatever was thrown before. */
    throwAnew: (seed: number) => void (dice = seededDice(seed)),
  }
}

export type Season = ReturnType<typeof openSeason>
export type Life = ReturnType<Season['lifeOf']>
