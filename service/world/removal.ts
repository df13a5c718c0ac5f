import { cashOutStates } from '../../src/domain/money/cash-out'
import { inYuan } from '../../src/domain/money/money'
import type { World } from './index'
import type { Account } from './people/accounts'
import { refuse } from './refusal'
import { isOpen } from './sales/claims'
import { titleOf } from './sales/order'

/** Refuses to let somebody go whom the shop still has to bring something: nobody could get it afterwards. */
function checkNothingIsDue({ accounts, cashOuts, claims, dispatch, lottery, sales }: World, person: Account): void {
  const wait = (what: string, until: string) => refuse(`${what}，请在${until}后再注销账号`)
  if (person.isAdmin && !accounts.all.some((other) => other.isAdmin && other !== person))
    refuse('您是店铺唯一的管理员，不能注销账号')
  const claim = claims.of(person).find(isOpen)
  if (claim) wait(`您对“${titleOf(claim)}”的售后申请还未处理完`, '处理完成')
  const due = sales.of(person).find((order) => (order.state === 'paid' && !dispatch.isWaiting(order)) || order.toFetch?.length)
  if (due?.store) wait(`您购买的“${titleOf(due)}”还未取货`, '取货或退款')
  if (due) wait(`您购买的“${titleOf(due)}”还未发出`, '发货')
  const shipment = lottery.shipments.of(person).find(({ state }) => state === 'paid')
  if (shipment) wait(`您申请发货的“${titleOf(shipment)}”还未发出`, '发货')
  const { asked, agreed } = cashOutStates
  const cashOut = cashOuts.all().find((one) => one.person === person && (one.state === asked || one.state === agreed))
  if (cashOut) wait(`您申请的${inYuan(cashOut.amount)}元退豆还未到账`, '到账')
}

/**
 * Removes somebody for good, once nothing is on its way to them. What is open with others ends well for them, what was this
 * person's alone goes, and what others have seen of them stays as somebody unknown's. Whatever keeps something of people has its
 * line here.
 */
export function removePerson(world: World, person: Account): void {
  checkNothingIsDue(world, person)
  const { id } = person
  const { lottery } = world

  world.trades.forget(person)
  lottery.transfers.forget(person)
  lottery.turns.forget(person)
  lottery.thrones.forget(person)
  lottery.orders.forget(person)
  lottery.shipments.forget(person)
  world.applications.forget(person)
  world.cashOuts.forget(person)
  world.claims.forget(person)
  world.sales.forget(person)
  world.stock.forget(id)

  lottery.bag.forget(id)
  lottery.draws.forget(person)
  lottery.favourites.forget(person)
  lottery.proofs.forget(person)
  lottery.synthesizer.forget(person)
  world.addresses.forget(id)
  world.advancements.forget(person)
  world.anchors.forget(person)
  world.bankCards.forget(person)
  world.carts.forget(id)
  world.comments.forget(id)
  world.coupons.forget(id)
  world.dispatch.forget(person)
  world.feedback.forget(person)
  world.frames.forget(person)
  world.goods.forget(id)
  world.identities.forget(id)
  world.memberCards.forget(person)
  world.messages.forget(person)
  world.profiles.forget(person)
  world.nurture.forget(person)
  world.quiz.forget(person)
  world.reminders.forget(person)
  world.rollRooms.forget(person)
  world.uploads.forget(person, world.accounts.all)
  for (const [address, { by }] of world.posters) if (by === person) world.posters.delete(address)

  world.books.forget(person)
  world.accounts.remove(person)
}
