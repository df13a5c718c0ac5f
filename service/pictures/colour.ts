/** Colours are written "#rrggbb" throughout this folder. */
export function mix(from: string, to: string, share: number): string {
  const a = parseInt(from.slice(1), 16)
  const b = parseInt(to.slice(1), 16)
  const channel = (shift: number) => {
    const low = (a >> shift) & 255
    return Math.round(low + (((b >> shift) & 255) - low) * share)
  }
  return '#' + ((1 << 24) | (channel(16) << 16) | (channel(8) << 8) | channel(0)).toString(16).slice(1)
}

export const tint = (colour: string, share = 0.4) => mix(colour, '#ffffff', share)

/** Shadows lean to violet: plain black makes vinyl look dirty. */
export const shade = (colour: string, share = 0.25) => mix(colour, '#43205c', share)
