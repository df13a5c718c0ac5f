/*
 * Collects the groups of endpoints and finds the handler for a name such as "user.address". The
 * groups are flattened once, when the module loads, into a map from full name to handler;
 * findHandler and endpointNames both read that map. An endpoint can be found only if its group is
 * listed in groups.
 */
import type { EndpointName } from '../../src/domain/endpoints'
import type { Handler } from '../handler'
import { merchantCategories } from './app_admin/categories'
import { app_admin } from './app_admin/index'
import { ecard } from './electronic-cards'
import { app_api } from './groups/app_api'
import { article, market } from './groups/article'
import { blind_box } from './groups/blind_box'
import { book } from './groups/book'
import { card } from './groups/card'
import { check_in } from './groups/check_in'
import { coupon } from './groups/coupon'
import { defaults } from './groups/default-group'
import { disassemble_cards } from './groups/disassemble_cards'
import { fission } from './groups/fission'
import { goods } from './groups/goods'
import { index } from './groups/index-group'
import { invite_new } from './groups/invite_new'
import { jd } from './groups/jd'
import { ep, member } from './groups/member'
import { new_integral } from './groups/new_integral'
import { new_order } from './groups/new_order'
import { new_recharge } from './groups/new_recharge'
import { newHome } from './groups/newHome'
import { order } from './groups/order'
import { panicBuying } from './groups/panicBuying'
import { passport } from './groups/passport'
import { payment } from './groups/payment'
import { phone } from './groups/phone'
import { pond } from './groups/pond'
import { poster } from './groups/poster'
import { question } from './groups/question'
import { roll } from './groups/roll'
import { set_up } from './groups/set_up'
import { share } from './groups/share'
import { task } from './groups/task'
import { transfer } from './groups/transfer'
import { upload } from './groups/upload'
import { user } from './groups/user'
import { vexo_shopping_market } from './groups/vexo_shopping_market'
import { vexoPlay } from './groups/vexoPlay'
import { mallCheckout } from './mall-checkout'
import { balance, points as integral_mall } from './purses'
import { store } from './stores'
import { exchange } from './vouchers'

/**
 * The keys are the first half of the endpoint names, so renaming one changes the names that
 * callers must send. `default` needs another name on import because it is a reserved word. In mch,
 * a key that both parts had would come from merchantCategories.
 */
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
  ecard,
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
} satisfies Record<string, Record<string, Handler>>

/**
 * Because groups is checked with satisfies and not annotated, this type keeps the exact keys and
 * the signature of each handler.
 */
export type Groups = typeof groups

/**
 * Group "jd" with member "freight" becomes "jd.freight". A member added to a group after loading
 * wouldn't be in the map.
 */
const handlers = new Map<string, Handler>(
  Object.entries(groups).flatMap(([group, members]) =>
    Object.entries(members).map(([key, handler]) => [`${group}.${key}`, handler]),
  ),
)

/**
 * The name must match exactly, case included; an unknown one gives undefined, which the caller has
 * to handle.
 */
export const findHandler = (name: string): Handler | undefined => handlers.get(name)

/**
 * The keys are plain strings to the compiler, and the cast isn't checked against EndpointName.
 */
export const endpointNames = [...handlers.keys()] as EndpointName[]
