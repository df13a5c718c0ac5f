/** A few of the free places by chance: at most as many as there are, in their order. */
export function randomPlaces(free: readonly number[], count: number, random: () => number = Math.random): number[] {
  const shuffled = [...free]
  for (let last = shuffled.length - 1; last > 0; last--) {
    const other = Math.floor(random() * (last + 1))
    ;[shuffled[last], shuffled[other]] = [shuffled[other], shuffled[last]]
  }
  return shuffled.slice(0, Math.max(0, count)).sort((one, other) => one - other)
}
