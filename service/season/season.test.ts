import fc from 'fast-check'
import { expect, test } from 'vitest'
import { DAY, HOUR, MINUTE } from '../../src/domain/dates'
import { fortuneOf } from '../test-worth'
import type { Account } from '../world/people/accounts'
import { buying, owning } from './buyers'
import { buysAt } from './checkouts'
import { openSeason, people as everybody, type Habits, type Season, type Who } from './life'
import { changing, serving } from './owner'
import { passing, play, step, watch, withStory, type Step } from './play'
import { playing } from './players'
import { returnWhatCanBe } from './returns'

/** `npm run season` plays until something doesn't hold. */
const isNew = process.env.SEASON === 'new'
const timeout = isNew ? 0 : undefined

/** Plays some ways, the same ones each time. Of a long one that fails, steps are left out until it is as short as can be. */
const playAll = (steps: fc.Arbitrary<Step>, maxLength: number, numRuns: number, live: (way: Step[]) => Promise<unknown>) =>
  fc.assert(
    fc.asyncProperty(
      fc.array(fc.noShrink(steps), { minLength: 1, maxLength, size: 'max' }),
      async (way) => void (await live(way)),
    ),
    isNew ? { numRuns: numRuns * 20, unbiased: true } : { numRuns, seed: 3, unbiased: true },
  )

test('whatever people do, what always holds holds', { timeout }, () => playAll(step, 200, 32, (way) => play(way)))

test('the same in a busy shop', { timeout }, () => playAll(step, 100, 4, (way) => play(way, { busy: true })))

/** What some accounts have, less what has been paid for it from outside. */
const fortuneIn = ({ world }: Season, accounts: readonly Account[]): number =>
  accounts.reduce((sum, person) => sum + fortuneOf(world, person), 0) - world.bank.taken()

const stepOf = (all: Habits, ...who: Who[]) =>
  fc.record<Step>({ who: fc.constantFrom(...who), does: fc.constantFrom(...Object.keys(all)), dice: fc.nat() })

const { collects, exchanges, givesCoupon, hasPropCard, trades } = playing
const { draws, buysAhead, opensDraws } = buying
const { advances, composes, ships } = owning
/** What costs something, and may bring more than that. What one brings and another uses stands together. */
const ventures: Habits[] = [{ draws, composes }, { buysAhead, opensDraws }, { advances }, { exchanges, hasPropCard }]
const venturing: Habits = Object.assign({}, ...ventures)

/** What hangs on things that the merchant can end. */
const hanging: Habits = { draws, buysAhead, opensDraws, buys: buying.buys, ships, collects, exchanges, ...changing, ...passing }

test('the same where most of it ends that others hang on', { timeout }, () =>
  playAll(stepOf(hanging, ...everybody), 100, 16, (way) => play(way)),
)

test('no way of playing pays on average', { timeout }, async () => {
  const gains = new Map<string, number>()
  await playAll(stepOf(venturing, 'collector', 'newcomer', 'large', 'small'), 100, 20, async (way) => {
    const season = openSeason()
    for (const { who, does, dice } of way) {
      season.throwAnew(dice)
      const life = season.lifeOf(who)
      life.works()
      const before = fortuneIn(season, season.people)
      await venturing[does](life)
      gains.set(does, (gains.get(does) ?? 0) + fortuneIn(season, season.people) - before)
    }
  })
  const gainOf = (venture: Habits) => Object.keys(venture).reduce((sum, name) => sum + (gains.get(name) ?? 0), 0)
  expect(ventures.filter((venture) => gainOf(venture) >= 0).map((venture) => Object.keys(venture).join())).toEqual([])
})

/** What people do who have bought something, and got gifts and rewards with it. They do nothing else that brings any. */
const buys = buysAt('mall', 'market', 'flashSale', 'counter', 'partnerSite')
const { doesTasks } = playing
const spending: Habits = { buys, buysMore: buys, buysAgain: buys, exchanges, givesCoupon, trades, doesTasks }
const friends = ['large', 'small', 'friend'] as const

test('whoever gives everything back has nothing left of it', { timeout }, () =>
  playAll(stepOf(spending, ...friends), 12, 20, (way) => {
    const season = openSeason()
    const { lifeOf, people, throwAnew, time, world } = season
    const accounts = friends.map((who) => lifeOf(who))
    const all = accounts.map(({ person }) => person)
    const wait = (ms: number) => {
      time.now += ms
      world.agenda.catchUp()
    }
    for (const { works } of accounts) works()
    const before = fortuneIn(season, all)
    const check = watch(season)

    return withStory(season, async () => {
      for (const { who, does, dice } of way) {
        throwAnew(dice)
        const life = lifeOf(who)
        await spending[does]({ ...life, meets: () => lifeOf(life.pick(friends.filter((other) => other !== who))) })
      }
      // Some of it has left by now, and comes back. What nobody believes is looked at by people.
      for (const pause of [...Array(6).fill(5 * MINUTE), ...Array(4).fill(8 * HOUR)]) {
        for (const account of accounts) await returnWhatCanBe(account)
        for (let claim = 0; claim < 4; claim++) await serving.decidesClaims(lifeOf('owner'))
        wait(pause)
        check()
      }
      wait(60 * DAY)
      for (const account of accounts) await doesTasks(account)
      const isOver = people.every((person) => world.sales.of(person).every(({ state }) => state === 'closed'))
      if (isOver) expect(fortuneIn(season, all)).toBeLessThanOrEqual(before)
    })
  }),
)

test('whoever wants to go can, once they have what is theirs', { timeout }, () =>
  playAll(step, 60, 8, (way) =>
    play(way, {}, async ({ lifeOf, time, world }, check) => {
      const owner = lifeOf('owner')
      for (const who of ['collector', 'newcomer', 'large', 'small', 'friend'] as const) {
        let reason = 'nobody has asked yet'
        for (let tries = 0; reason && tries < 60; tries++) {
          for (const serves of [serving.decidesClaims, serving.handsOver, serving.cashesOut]) await serves(owner)
          time.now += 8 * HOUR
          world.agenda.catchUp()
          reason = await lifeOf(who).leaves()
        }
        expect(reason).toBe('')
        check()
      }
      expect(await owner.leaves()).toContain('管理员')
    }),
  ),
)
