export interface Tile {
  x: number
  y: number
  width: number
  height: number
}

const row = (count: number, y: number, height: number): Tile[] =>
  Array.from({ length: count }, (_, place) => ({ x: place / count, y, width: 1 / count, height }))

const arrangements: Tile[][] = [
  row(1, 0, 1),
  row(2, 0, 1),
  [
    { x: 0, y: 0, width: 1 / 2, height: 1 },
    { x: 1 / 2, y: 0, width: 1 / 2, height: 1 / 2 },
    { x: 1 / 2, y: 1 / 2, width: 1 / 2, height: 1 / 2 },
  ],
  [...row(2, 0, 1 / 2), ...row(2, 1 / 2, 1 / 2)],
  [...row(2, 0, 1 / 2), ...row(3, 1 / 2, 1 / 2)],
]

/** How one to five pictures share a place, in parts of its width and height. */
export const mosaic = (count: number): Tile[] => arrangements[Math.min(Math.max(count, 1), arrangements.length) - 1]
