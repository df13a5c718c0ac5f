import type { World } from './index'
import type { Account } from './people/accounts'

/**
 * Removes somebody for good. What is open with others ends well for them, what was this person's alone goes, and what others
 * have seen of them stays as somebody unknown's. Whatever keeps something of people has its line here.
 */
export function removePerson(world: World, person: Account): void {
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
  for (const made of [world.uploads, world.posters]) for (const [address, { by }] of made) if (by === person) made.delete(address)

  world.books.forget(person)
  world.accounts.remove(person)
}
