import { endpoints, type EndpointName, type Endpoints, type Group } from '../../src/domain/endpoints'
import type { Handler, Handlers } from '../handler'
import { merchantCategories } from './app_admin/categories'
import { app_admin } from './app_admin/index'
import { app_api } from './app_api'
import { article, market } from './article'
import { blind_box } from './blind_box'
import { book } from './book'
import { card } from './card'
import { check_in } from './check_in'
import { coupon } from './coupon'
import { disassemble_cards } from './disassemble_cards'
import { defaults } from './default-group'
import { exchange } from './vouchers'
import { fission } from './fission'
import { goods } from './goods'
import { index } from './index-group'
import { invite_new } from './invite_new'
import { jd } from './jd'
import { mallCheckout } from './mall-checkout'
import { ep, member } from './member'
import { new_integral } from './new_integral'
import { new_order } from './new_order'
import { new_recharge } from './new_recharge'
import { newHome } from './newHome'
import { order } from './order'
import { panicBuying } from './panicBuying'
import { passport } from './passport'
import { payment } from './payment'
import { phone } from './phone'
import { pond } from './pond'
import { poster } from './poster'
import { balance, points as integral_mall } from './purses'
import { question } from './question'
import { roll } from './roll'
import { set_up } from './set_up'
import { share } from './share'
import { store } from './stores'
import { task } from './task'
import { transfer } from './transfer'
import { upload } from './upload'
import { user } from './user'
import { vexoPlay } from './vexoPlay'
import { vexo_shopping_market } from './vexo_shopping_market'

const groups = {
  app_admin,
  app_api,
  article,
  balance,
  blind_box,
  book,
  card,
  check_in,
  coupon,
  disassemble_cards,
  default: defaults,
  ep,
  exchange,
  fission,
  goods,
  index,
  integral_mall,
  invite_new,
  jd,
  market,
  mch: { ...mallCheckout, ...merchantCategories },
  member,
  new_integral,
  new_order,
  new_recharge,
  newHome,
  order,
  panicBuying,
  passport,
  payment,
  phone,
  pond,
  poster,
  question,
  roll,
  set_up,
  share,
  store,
  task,
  transfer,
  upload,
  user,
  vexoPlay,
  vexo_shopping_market,
} satisfies {
  [G in Group]?: Handlers<G>
}

type Groups = typeof groups
type Built = { [G in keyof Groups]: `${G}.${keyof Groups[G] & string}` }[keyof Groups]

/** The endpoints that nobody answers yet. */
export type MissingEndpoint = Exclude<EndpointName, Built>

export function findHandler(name: string): Handler | undefined {
  const [group, key] = name.split('.')
  const handlers: Record<string, Handler> | undefined = Object.hasOwn(groups, group) ? groups[group as keyof Groups] : undefined
  return handlers && Object.hasOwn(handlers, key) ? handlers[key] : undefined
}

export const missingEndpoints = (): string[] =>
  Object.entries(endpoints as Endpoints).flatMap(([group, keys]) =>
    keys.map((key) => `${group}.${key}`).filter((name) => !findHandler(name)),
  )
