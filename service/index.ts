import { httpDate } from '../src/domain/dates'
import { letCrowdPlay } from './busy/campaigns'
import { letCrowdDraw } from './busy/draws'
import { orderEarlier } from './busy/first-orders'
import { writeToPeople } from './news/letters'
import { tellViewers } from './news/live-news'
import { createRequests, endpointOf, json } from './requests'
import { webCashier } from './web/cashier'
import { picture, sound } from './web/files'
import { gamePage } from './web/games/index'
import { partnerShop } from './web/partner-site'
import { phoneServices } from './web/phone-services'
import { webSite } from './web/site'
import { createChance } from './world/dice'
import { createWorld, type World } from './world/index'

export { endpointOf }

export interface ServiceOptions {
  /** Milliseconds since 1970. */
  clock?: () => number
  /** From 0 to 1. Tests bring dice that fall the same way each time. */
  random?: () => number
  /** Whether the shop is in full swing: other people come and draw, and the collector has ordered before. */
  busy?: boolean
  /** Waits until something may be done for a line. */
  myTurn?: (line: string) => Promise<void>
}

export interface Service {
  world: World
  /** Answers the API, the pictures, the web site and the phone's own services; undefined for every other address. */
  fetch(request: Request): Promise<Response> | undefined
}

export function createService({ clock = Date.now, random = createChance(), busy = false, myTurn }: ServiceOptions = {}): Service {
  const world = createWorld({ now: clock, random })
  tellViewers(world)
  writeToPeople(world)
  if (busy) {
    letCrowdDraw(world, clock)
    letCrowdPlay(world)
    orderEarlier(world)
  }
  const answer = createRequests(world, myTurn)

  function find(request: Request): Promise<Response> | undefined {
    const url = new URL(request.url)
    const [, room, ...rest] = url.pathname.split('/')
    const endpoint = endpointOf(url)
    if (endpoint) return answer(endpoint, request)
    if (url.pathname === '/phone/cashier') return webCashier(world, request)
    if (room === 'phone') return phoneServices(world, rest.join('/'), request).then((body) => json(body))
    if (room === 'site' && rest[0] === 'partner') return partnerShop(world, request)
    if (room === 'site' && rest[0] === 'games') return Promise.resolve(gamePage(rest[1]))
    if (room === 'site') return Promise.resolve(webSite(world, rest.join('/')))
    if (room === 'img') return picture(world, url)
    if (room === 'sound') return Promise.resolve(sound(world, url.pathname))
    return undefined
  }

  return {
    world,
    fetch(request) {
      world.agenda.catchUp()
      return find(request)?.then((response) => {
        response.headers.set('Date', httpDate(world.now()))
        return response
      })
    },
  }
}
