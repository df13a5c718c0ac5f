import { codes, type ApiResponse } from '../../src/domain/api-response'
import { HOUR } from '../../src/domain/dates'
import type { EndpointName } from '../../src/domain/endpoints'
import { methodsOf } from '../../src/domain/methods'
import { toCents } from '../../src/domain/money/money'
import { addressTypes } from '../../src/domain/parcels/address'
import { openShop, photograph, seededDice } from '../test-shop'
import type { Purse } from '../world/books'
import type { Series } from '../world/draws/series'
import type { World } from '../world/index'
import { shop as neighbour } from '../world/parcels/places'
import type { Account } from '../world/people/accounts'
import { spendable } from '../world/sales/order'

type Answer = ApiResponse<any, Record<string, any>>

/** What else goes with a request: the price that the page names, above all. */
interface How {
  total?: string
  parts?: Record<string, string>
  method?: 'GET' | 'POST'
}

/** What a phone has written down before it was asked, and what it heard of it. */
interface Deed {
  who: Who
  endpoint: EndpointName
  data: object
  how: How
  attempt: string
  at: number
  answer: Answer
}
/** Somebody sees that something has changed meanwhile, and leaves it at that. */
export class GivesUp extends Error {}

const nothing: Answer = { code: codes.undone, msg: '', data: null }

/** Whose phones there are. `large` and `small` belong to one person; `friend` came by somebody's invitation. */
export const people = ['collector', 'newcomer', 'owner', 'large', 'small', 'friend'] as const
export type Who = (typeof people)[number]

/** One answer in so many gets lost. */
const LOST = 6
/** One request in so many arrives when nobody waits for it any more. */
const LATE = 50
/** Whoever has less than this goes to work. */
const POOR = 20_000
/** Refusals that no page can foresee: what somebody has in their purse, and how much is too much. */
const OWN_FAULT = /(积分|岚豆|余额|材料)不足|请更换进阶材料|每箱最多|请先付款|请明天再来|请联系客服|最多同时预购/

const withoutOrder = ({ order, ...answer }: Answer) => JSON.stringify([answer, order?.no])

/** Nobody has to be asked any more who they are, and where they live. */
function moveIn({ accounts, addresses }: World, person: Account): void {
  const { id, mobile, nickname: name } = person
  if (!person.realName) accounts.identify(person, { realName: name, cardNo: `card of ${mobile}` })
  const { latitude, longitude } = neighbour
  const home = { name, mobile, detail: '文三路1号' }
  if (!addresses.defaultOf(id))
    addresses.save(id, 0, { ...home, ids: [2, 3, 4], type: addressTypes.region, location: '', latitude: 0, longitude: 0 })
  addresses.save(id, 0, { ...home, ids: [], type: addressTypes.located, location: '隔壁', latitude, longitude })
}

/** A shop, the people in it and their phones, with a network that has bad days. All of it falls as the dice do. */
export function openSeason({ busy = false } = {}) {
  let dice = seededDice()
  const shop = openShop({ busy, random: () => dice() })
  const { world, time } = shop
  const accounts = world.accounts.all.slice(0, people.length - 1)
  const gone: Account[] = []
  /** All that each of them ever had. */
  const owners = new Map<Account, Who>()
  /** Somebody comes by an invitation, for the first time or once more. */
  function comes(name: Who, { nickname, mobile }: Pick<Account, 'nickname' | 'mobile'>): void {
    accounts[people.indexOf(name)] = world.newcomers.arrive({ nickname, mobile }, { by: accounts[0], campaign: 0 })
  }
  comes('friend', { nickname: '朋友', mobile: '13912345678' })
  accounts.forEach((person, place) => {
    moveIn(world, person)
    owners.set(person, people[place])
  })
  const pick = <T>(from: readonly T[]): unknown extends T ? any : T => from[Math.floor(dice() * from.length)] as any
  const oneIn = (count: number) => dice() * count < 1

  /** Half of what happens around series is about a few of them, and those where draws wait to be opened: so it meets. */
  const favourites = world.series.filter((_, place) => place % 20 === 0)
  function aSeries(): Series {
    const few = world.series.filter((series) => favourites.includes(series) || world.lottery.orders.sold(series))
    return pick(few.length && oneIn(2) ? few : world.series)
  }

  /** What was asked and answered, for whoever has to find out what went wrong. */
  const story: string[] = []
  /** Counts whatever changes for anybody. */
  let changes = 0
  for (const hear of [world.books.onEntry, world.journal.onDeed, world.lottery.bag.onTaken, world.sales.onChange])
    hear(() => void changes++)
  const state = () => {
    world.agenda.catchUp()
    return `${changes}/${world.bank.taken()}`
  }

  /** Every letter that the shop has sent, whatever has taken its place since. */
  const letters = new Map<Account, string[]>()
  const { send: write } = world.messages
  world.messages.send = (person, letter) => {
    letters.set(person, [...(letters.get(person) ?? []), letter.text])
    write(person, letter)
  }

  let deeds: Deed[] = []
  /** What stands in cashiers that nobody has closed. */
  const left: unknown[] = []
  let attempts = 0
  let stocked = 0
  /** What happens between somebody's look at a page and their tap. After that the page is old. */
  let meanwhile: (() => Promise<unknown>) | undefined
  let isOld = false
  /** The life of one of them: what they see, and what they can do. */
  function lifeOf(name: Who) {
    const person = accounts[people.indexOf(name)]

    async function send(endpoint: EndpointName, data: object, how: object): Promise<Answer> {
      const answer = await shop.ask(endpoint, data, { as: person, phone: `phone of ${name}`, ...how })
      story.push(`${name} ${endpoint} ${JSON.stringify(data)} → ${answer.code} ${answer.msg ?? ''}`)
      return answer
    }

    const ask = (deed: Deed, headers: object = {}) =>
      send(deed.endpoint, deed.data, {
        ...deed.how,
        attempt: deed.attempt,
        headers: { 'X-Attempt-Age': time.now - deed.at, ...headers },
      })
    const recall = (deed: Deed) => ask(deed, { 'X-Recall': '1' })

    /** Whatever was done stays done, and is told as it was told first. */
    async function hearAgain(deed: Deed, isNewStart = oneIn(2)): Promise<Answer> {
      const before = state()
      const again = await (isNewStart ? recall : ask)(deed)
      if (again.code !== codes.forgotten && withoutOrder(again) !== withoutOrder(deed.answer))
        throw new Error(`${deed.endpoint} tells something else when it is asked again`)
      if (state() !== before) throw new Error(`${deed.endpoint} does something when it is asked again`)
      return again
    }

    /** Lets happen what happens before the next tap. */
    async function hesitates(): Promise<void> {
      if (!meanwhile) return
      await meanwhile()
      isOld = true
    }

    /**
     * What is done by a tap, at the price that was seen. Some answers get lost: then the phone asks again, or begins anew and asks
     * what became of it, perhaps before the first request has arrived.
     */
    async function does(endpoint: EndpointName, data: object = {}, how: How = {}): Promise<Answer> {
      await hesitates()
      if (!person.token) throw new GivesUp()
      const deed: Deed = { who: name, endpoint, data, how, at: time.now, attempt: `${time.now}-${attempts++}`, answer: nothing }
      deeds.push(deed)
      if (oneIn(LATE)) {
        const before = state()
        deed.answer = await recall(deed)
        const late = await ask(deed)
        if (late.code === codes.ok || state() !== before) throw new Error(`${endpoint} is done after it was given up`)
        return deed.answer
      }
      world.agenda.catchUp()
      const before = { ...person.purse }
      deed.answer = await ask(deed)
      checkPrice(deed, before)
      const answer = oneIn(LOST) ? await hearAgain(deed) : deed.answer
      if (isOld && answer.code === codes.refused) throw new GivesUp()
      return answer
    }

    /** Nobody gives more than the page has said: all in all, or out of one purse. Some totals leave out the points. */
    function checkPrice({ endpoint, how: { total = 'Infinity', parts = {} } }: Deed, before: Purse): void {
      const most = {
        points: Number(parts.points ?? Infinity),
        beans: toCents(parts.beans ?? Infinity),
        cash: toCents(parts.cash ?? Infinity),
      }
      const given = spendable.map((name) => before[name] - person.purse[name])
      const all = given.reduce((sum, amount) => sum + amount, 0)
      if (all > toCents(total) + Number(parts.points ?? 0) || spendable.some((name, place) => given[place] > most[name]))
        throw new Error(`${endpoint} takes more than was shown`)
    }

    /** What a page shows; nothing where it is refused. */
    async function sees(endpoint: EndpointName, data: object = {}): Promise<any> {
      const answer = await send(endpoint, data, { method: methodsOf(endpoint)[0] })
      if (isOld && answer.code !== codes.ok) throw new GivesUp()
      return answer.code === codes.ok ? (answer.data ?? answer) : undefined
    }

    /** The same as `does` for what a page offers just now: no rule of the shop may refuse it. */
    async function taps(endpoint: EndpointName, data: object = {}, how: How = {}): Promise<Answer> {
      const answer = await does(endpoint, data, how)
      if (answer.code === codes.refused && !OWN_FAULT.test(answer.msg))
        throw new Error(`${endpoint} is offered, and refused: ${answer.msg}`)
      return answer
    }

    /** Chooses a way on the payment page, and gives what the phone's cashier asks for. Bank cards are paid with there. */
    async function choosesWay(id: string): Promise<unknown> {
      const page = await sees('new_recharge.get_payments', { id })
      const { user_card_list: cards } = await sees('new_recharge.check_quick_bind')
      const ways = (page?.list ?? []).filter(({ key }: any) => key !== 'quick_pay' || cards.length)
      if (!ways.length) return undefined
      const pay_type = pick(ways as any[]).key
      const { data } = await taps('new_recharge.pay_data', { id, pay_type, bank_card_id: cards[0]?.id ?? 0 })
      if (pay_type !== 'quick_pay') return data?.pay_html?.split('?')[1] ?? data?.orderInfo
      const sms_code = pick(['123456', '123456', '222222', '111111', '000000'])
      await sees('new_recharge.quick_pay_confirm', { ...data, sms_code })
      return undefined
    }

    const toBank = (order: unknown) =>
      shop.service.fetch(new Request('http://shop/phone/pay', { method: 'POST', body: JSON.stringify({ order }) }))

    return {
      ...shop,
      person,
      pick,
      oneIn,
      aSeries,
      hesitates,
      does,
      sees,
      taps,
      /** Asks once more what became of something that they have ordered lately. */
      async looksBack(): Promise<Answer | undefined> {
        const deed = pick(deeds.filter(({ who, answer }) => who === name && answer.order).slice(-5))
        return deed && hearAgain(deed, true)
      },

      /** Whether pages offer to pay from outside. */
      canPay: async (): Promise<boolean> => (await sees('new_recharge.get_payments')).list.length > 0,

      /** When there is something to pay: some come too late, some think better of it, or find the phone's cashier open days later. */
      async pays({ data }: Answer): Promise<void> {
        const bill = data?.order_str ?? data?.pay_html
        if (!(bill || data?.pay_id) || oneIn(8)) return
        if (oneIn(8)) time.now += HOUR
        const order = bill ?? (await choosesWay(data.pay_id))
        if (!order) return
        if (oneIn(4)) left.push(order)
        else await toBank(order)
      },
      async paysAtLast(): Promise<void> {
        const [order] = left.splice(0, 1)
        if (order) await toBank(order)
      },

      /** A page of another shop on the web, after a tap on it. */
      async visits(page: string, form: Record<string, string | number>): Promise<string> {
        const body = new URLSearchParams({ user_code: person.token, ...form } as Record<string, string>)
        const answer = await shop.service.fetch(new Request(`http://shop/site/${page}`, { method: 'POST', body }))
        return answer!.text()
      },

      /** Gives the address of a picture that they have just sent. */
      async photographs(): Promise<string> {
        const body = new FormData()
        body.append('file', new Blob([photograph(300, 300)], { type: 'image/png' }), 'me.png')
        const headers = { 'X-Access-Token': person.token }
        const sent = await shop.service.fetch(
          new Request('http://shop/web/index.php?r=upload/file', { method: 'POST', headers, body }),
        )
        return (await sent!.json()).data.url
      },

      /**
       * Removes their account for good, unless something is still to come to them. Whoever comes back afterwards begins anew. Gives why
       * they can't go yet.
       */
      async leaves(): Promise<string> {
        if (!person.token) return ''
        const before = state()
        const { nickname, mobile } = person
        const { code, msg } = await send('app_api.log_out', {}, {})
        if (code && state() !== before) throw new Error('whoever was not let go has lost something')
        if (code) return msg
        deeds = deeds.filter(({ who }) => who !== name)
        gone.push(person)
        comes(name, { nickname, mobile })
        moveIn(world, accounts[people.indexOf(name)])
        owners.set(accounts[people.indexOf(name)], name)
        return ''
      },

      /** Somebody else of them. */
      meets: () => lifeOf(pick(people.filter((other) => other !== name))),

      /** The shop has got more pieces of something, or has lost some. */
      stocks: (count: number): void => void (stocked += count),

      works(): void {
        const { points, beans, cash } = person.purse
        const filled = { points: Math.max(points, POOR), beans: Math.max(beans, POOR), cash: Math.max(cash, POOR) }
        world.books.open(person, filled)
      },
    }
  }

  return {
    ...shop,
    people: accounts,
    gone,
    everOf: (...who: Who[]): Account[] => [...owners].flatMap(([account, name]) => (who.includes(name) ? account : [])),
    told: (person: Account, words: string): boolean => letters.get(person)?.some((text) => text.includes(words)) ?? false,
    /** How many pieces of goods the shop has got since it opened. */
    delivered: () => stocked,
    story,
    lifeOf,
    /** From here on the dice fall as this seed wants, whatever was thrown before. */
    throwAnew: (seed: number) => void (dice = seededDice(seed)),
    /** Somebody looks at a page anew; perhaps something happens before they tap there. */
    looksAnew(happens?: () => Promise<unknown>): void {
      isOld = false
      meanwhile = happens && (() => ((meanwhile = undefined), happens()))
    },
  }
}

export type Season = ReturnType<typeof openSeason>
export type Life = ReturnType<Season['lifeOf']>
export type Habits = Record<string, (life: Life) => Promise<unknown>>
