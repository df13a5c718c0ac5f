/** 1 when version `a` is newer than `b`, -1 when it is older, 0 when the texts are equal. */
export function compareVersion(a: string, b: string): 1 | -1 | 0 {
  if (a === b) return 0
  const left = a.split('.').map((piece) => parseInt(piece, 10))
  const right = b.split('.').map((piece) => parseInt(piece, 10))
  const shorter = Math.min(left.length, right.length)
  for (let index = 0; index < shorter; index++) {
    if (left[index] > right[index]) return 1
    if (left[index] < right[index]) return -1
  }
  return left.length === shorter ? -1 : 1
}
