/*
 * Joins the modules into one Vuex store and derives from the same object the types that check
 * commits, dispatches, getters and state. A module's key serves as its namespace at run time and
 * as the prefix in the types, so the two stay in step. Modules must give their state as a
 * function, because both ways of resetting call it again for fresh values: one clears a person's
 * data, the other replaces the whole state for a new run.
 */
import { createStore } from 'vuex'
import { onNewRun } from '@/kit/run'
import { appid } from './modules/appid'
import { bag } from './modules/bag'
import { cart } from './modules/cart'
import { gConfig } from './modules/gConfig'
import { gift } from './modules/gift'
import { iPhoneX } from './modules/iPhoneX'
import { loading } from './modules/loading'
import { mallConfig } from './modules/mallConfig'
import { open } from './modules/open'
import { orderSubmit } from './modules/orderSubmit'
import { page } from './modules/page'
import { payment } from './modules/payment'
import { phone } from './modules/phone'
import { share } from './modules/share'
import { index, pagination, payNum, scanCode } from './modules/small-modules'
import { user } from './modules/user'
import { userCenter } from './modules/userCenter'

const modules = {
  mallConfig,
  user,
  gConfig,
  index,
  orderSubmit,
  pagination,
  loading,
  payment,
  scanCode,
  page,
  userCenter,
  iPhoneX,
  gift,
  cart,
  share,
  appid,
  open,
  bag,
  phone,
  payNum,
}

type Modules = typeof modules
/**
 * Turns a union into an intersection: with A | B, inference from the parameter position must
 * satisfy both and gives A & B.
 */
type Both<U> = (U extends unknown ? (each: U) => void : never) extends (all: infer All) => void ? All : never

/** All members of one kind by their full names: "user/showLoginModal". */
type Members<Kind extends string> = Both<
  {
    /**
     * A module without this kind of member adds an empty object, which leaves the intersection as
     * it is.
     */
    [Name in keyof Modules]: Modules[Name] extends Record<Kind, infer Functions>
      ? { [Member in keyof Functions as `${Name}/${Member & string}`]: Functions[Member] }
      : {}
  }[keyof Modules]
>
/**
 * Drops the first parameter, the state or context that Vuex passes itself, so callers give only
 * the rest.
 */
type Payload<F> = F extends (first: any, ...rest: infer Rest) => unknown ? Rest : never
type Result<F> = F extends (...all: any[]) => infer R ? Awaited<R> : never

type Mutations = Members<'mutations'>
type Actions = Members<'actions'>
type Getters = Members<'getters'>

export type State = { [Name in keyof Modules]: ReturnType<Modules[Name]['state']> }

/** The central store, with the names and payloads of every commit and dispatch known to the compiler. */
export interface AppStore {
  readonly state: State
  readonly getters: { readonly [Name in keyof Getters]: Result<Getters[Name]> }
  commit<Name extends keyof Mutations>(name: Name, ...payload: Payload<Mutations[Name]>): void
  dispatch<Name extends keyof Actions>(name: Name, ...payload: Payload<Actions[Name]>): Promise<Result<Actions[Name]>>
}

const vuex = createStore({
  modules: Object.fromEntries(
    Object.entries(modules).map(([name, module]) => [name, { ...(module as object), namespaced: true }]),
  ),
})

export const store = vuex as unknown as AppStore

/** The same store as the library knows it. */
export const vuexStore = vuex

/** What people choose, get and pay on their way through the app. */
const ofOnePerson = ['orderSubmit', 'payment', 'scanCode', 'page', 'gift', 'share', 'bag'] as const

export function forgetPerson(): void {
  // Overwrites in place, so references to these state objects stay valid; a key absent from the
  // initial state would remain.
  for (const name of ofOnePerson) Object.assign(store.state[name], modules[name].state())
  // These modules are cleared by single commits, so whatever else they hold outlives the person.
  store.commit('user/info', null)
  store.commit('userCenter/userInfo', null)
  store.commit('cart/address', {})
  store.commit('user/showPhoneModal', false)
  store.commit('user/showRealNameModal', false)
}

onNewRun(() => vuex.replaceState(Object.fromEntries(Object.entries(modules).map(([name, module]) => [name, module.state()]))))
