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
 * person's alone goes, and what others have seen of them stays as somebody unknown's.
 */
export function removePerson(world: World, person: Account): void {
  checkNothingIsDue(world, person)
  const { accounts, books, lottery, ...rooms } = world
  const { applications, cashOuts, claims, sales, stock, trades } = rooms
  const { orders, shipments, thrones, transfers, turns } = lottery
  // What one of them gives back goes with the next.
  for (const room of [trades, transfers, turns, thrones, orders, shipments, applications, cashOuts, claims, sales, stock])
    room.closeFor(person)
  // Whatever else keeps something of people has a `forget`.
  for (const room of [...Object.values(lottery), ...Object.values(rooms)])
    if (typeof room === 'object' && 'forget' in room) room.forget(person)
  books.forget(person)
  accounts.remove(person)
}
