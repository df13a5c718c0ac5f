/*
 * Plays what happens when something was already done on another phone. Each scene brings the page
 * up to its last question, changes the world behind the page's back, and then lets the person
 * confirm. The page must tell the refusal, drop what it offered and stay where it is.
 */
import { expect, test } from 'vitest'
import type { World } from '../service/world/index'
import type { Account } from '../service/world/people/accounts'
import { visit, type Visit } from './visit'

interface Scene {
  at: string
  /** From the open page to the last question before something is sent. */
  begin(phone: Visit): Promise<unknown>
  /** What the same person does on another phone meanwhile. */
  meanwhile(world: World, me: Account): unknown
  tap: string | RegExp
  /**
   * The refusal comes from the service, as the page still believes in its old state.
   */
  told: string | RegExp
  /** What the page no longer offers, once it has been refused. */
  gone: string | RegExp
}

const scenes: Record<string, Scene> = {
  'a member card was activated': {
    at: '/pages/coupon/vipCards/vipCards',
    // Stops at the open question: confirming is left to the test, after the world has changed.
    async begin(phone) {
      await phone.tap('待激活')
      await phone.tap('激活卡片')
    },
    meanwhile: ({ memberCards }, me) => memberCards.activate(me, memberCards.of(me)[0].id),
    tap: '确定',
    told: '该会员卡已激活',
    gone: '激活卡片',
  },
  'a reward for checking in was claimed': {
    at: '/plugins/check_in/index/index',
    begin: (phone) => phone.tapOn('.reward-steps button', 0),
    meanwhile: ({ checkIn }, me) => checkIn.claimStep(me, 'streak', 3, 0),
    tap: '立即领取',
    told: '您已领取过该奖励',
    gone: '立即领取',
  },
  'an address was removed': {
    at: '/pages/address/address',
    begin: (phone) => phone.tap('删除林小满的地址'),
    meanwhile: ({ addresses }, me) => addresses.remove(me.id, addresses.defaultOf(me.id)!.id),
    tap: '确定',
    told: '该地址已被删除',
    gone: '徐汇区',
  },
}

test.each(Object.entries(scenes))('%s on another phone: the page says so, and offers it no more', async (_, scene) => {
  const { at, begin, meanwhile, tap, told, gone } = scene
  const phone = await visit(at, { as: 'collector' })
  await phone.settles()
  await begin(phone)
  // The world is changed directly and not through the page, which therefore goes on showing what
  // it loaded before.
  meanwhile(phone.world, phone.world.accounts.all[0])
  await phone.tap(tap)
  await phone.sees(told)
  await phone.misses(gone)
  // Routes are given without the leading slash that an address has.
  expect(phone.route()).toBe(at.slice(1))
})
