import type { World } from './world/index'

/** The other people of the shop take part in its campaigns, at some time of the day. */
export function letPeoplePlay({ agenda, lottery, nineGrids, now, random }: World): void {
  const grid = nineGrids.grid(1)

  function planDay(): void {
    const [from, to] = [0, 24].map((hour) => new Date(now()).setHours(hour, 0, 0, 0))
    for (const person of lottery.visitors) agenda.at(from + random() * (to - from), () => void nineGrids.draw(person, grid))
    agenda.at(to, planDay)
  }
  planDay()
}
