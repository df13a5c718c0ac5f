/*
 * Brings a collector to the box of a series and pays for draws with points, waiting on the draw
 * page's own state between steps. The small getters read that state anew at each call.
 */
import { drawPages } from '@/domain/draws/series'
import { visit, type Visit, type VisitOptions } from './visit'

export const series = {
  classic: 1,
  locked: 2,
  lucky: 6,
  queue: 9,
  multiplied: 10,
  capsules: 11,
  holes: 12,
  cards: 13,
  duel: 14,
  announced: 17,
}

export const me = (phone: Visit) => phone.world.accounts.all[0]
export const draw = (phone: Visit) => phone.page().draw
/**
 * The number comes from the state, as the address may carry an empty box_id.
 */
export const boxOn = (phone: Visit) =>
  phone.world.lottery.boxes.boxOf(Number(draw(phone).query.series_id), draw(phone).box.state.number)

/** The collector in front of a box, with enough points for every draw. */
export async function atBox(seriesId: number, boxId: number | '' = '', { world, storage, ...options }: VisitOptions = {}) {
  const phone = await visit(`${drawPages.box}?series_id=${seriesId}&box_id=${boxId}`, {
    as: 'collector',
    storage: { agree: true, popupAgain: true, ...storage },
    ...options,
    // The points come first, so a test's own preparation can still change them.
    world(all) {
      all.books.open(all.accounts.all[0], { points: 10_000_000 })
      world?.(all)
    },
  })
  await phone.until(() => draw(phone)?.box.state.answer, 'no box')
  return phone
}

/** Confirms the open buy sheet, which points pay. */
export async function redeem(phone: Visit) {
  // Compared with null, so that a total of 0 counts as a price too.
  await phone.until(() => draw(phone).purchase.state.payTotal !== null, 'no price')
  await phone.tap('立即兑换')
  await phone.until(() => draw(phone).result.lottreyResultVisible, 'no prizes')
}
