import { shade, tint } from './colour'

const FONT = 'PingFang SC, Noto Sans CJK SC, sans-serif'

const ENTITIES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' }

/** Outside text made fit for an SVG: characters XML forbids are dropped, the special ones escaped. */
export function escapeText(text: string): string {
  return text.replace(/[\p{Cc}\p{Cs}\uFFFE\uFFFF]/gu, '').replace(/[&<>"']/g, (sign) => ENTITIES[sign]!)
}

export const path = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}"${more && ' ' + more}/>`

export const line = (d: string, colour: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"${more && ' ' + more}/>`

export const circle = (x: number, y: number, r: number, fill: string, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"${more && ' ' + more}/>`

export const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, more = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"${more && ' ' + more}/>`

export const rect = (x: number, y: number, width: number, height: number, radius: number, fill: string, more = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}"${radius ? ` rx="${radius}"` : ''} fill="${fill}"${more && ' ' + more}/>`

export const group = (transform: string, content: string) => `<g transform="${transform}">${content}</g>`

/** How headings are written, around their `x`. */
export const HEAVY = 'text-anchor="middle" font-weight="900"'
/** The same with an outline, whose colour and width follow. */
export const OUTLINED = `${HEAVY} stroke-linejoin="round" paint-order="stroke"`

/** `content` goes in as it stands: escape outside text first. */
export const text = (x: number, y: number, size: number, fill: string, content: string, more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}"${more && ' ' + more}>${content}</text>`

export function star(x: number, y: number, r: number, fill: string, more = ''): string {
  const points = Array.from({ length: 10 }, (_, i) => {
    const reach = i % 2 ? r * 0.5 : r
    const angle = (i * Math.PI) / 5
    return `${+(x + reach * Math.sin(angle)).toFixed(1)} ${+(y - reach * Math.cos(angle)).toFixed(1)}`
  })
  return path(
    `M${points.join('L')}Z`,
    fill,
    `stroke="${fill}" stroke-width="${+(r / 5).toFixed(1)}" stroke-linejoin="round"${more && ' ' + more}`,
  )
}

export function heart(x: number, y: number, r: number, fill: string): string {
  return group(
    `translate(${x} ${y}) scale(${+(r / 10).toFixed(2)})`,
    path('M0 9C-14-1-10-10-5-9Q-1-9 0-5Q1-9 5-9C10-10 14-1 0 9Z', fill),
  )
}

export function sparkle(x: number, y: number, r: number, fill: string): string {
  const s = +(r / 6).toFixed(1)
  return path(
    `M${x} ${y - r}q${s} ${r - s} ${r} ${r}q${s - r} ${s}-${r} ${r}q-${s} ${s - r}-${r}-${r}q${r - s}-${s} ${r}-${r}Z`,
    fill,
  )
}

/** Light that falls from one point to all sides, as a path of wedges. */
export function rays(x: number, y: number, reach: number, count = 12): string {
  const wedges = Array.from({ length: count }, (_, i) => {
    const edge = (turn: number) => {
      const angle = ((i + turn) * 2 * Math.PI) / count
      return `${Math.round(x + reach * Math.cos(angle))} ${Math.round(y + reach * Math.sin(angle))}`
    }
    return `M${x} ${y}L${edge(0)}L${edge(0.5)}Z`
  })
  return wedges.join('')
}

/** One picture in the making: it keeps the gradients and the parts that are drawn more than once. */
export class Canvas {
  private readonly ids = new Map<string, string>()
  private definitions = ''
  private parts = 0

  /** Paint that makes a shape look like rounded vinyl, lit from the upper left. */
  vinyl(colour: string): string {
    return this.paint('radialGradient', 'cx=".36" cy=".25" r=".85"', [tint(colour, 0.38), colour, shade(colour, 0.24)])
  }

  /** From top to bottom, or from left to right. */
  fade(colours: string[], direction: 'down' | 'right' | 'slant' = 'down'): string {
    const line = { down: 'x2="0" y2="1"', right: '', slant: 'x2="1" y2="1"' }[direction]
    return this.paint('linearGradient', line, colours)
  }

  glow(colours: string[]): string {
    return this.paint('radialGradient', '', colours)
  }

  /** A part and its mirror image on the other side of x = 0. */
  mirrored(part: string): string {
    const id = `m${this.parts++}`
    return `<g id="${id}">${part}</g><use href="#${id}" transform="scale(-1 1)"/>`
  }

  /** A part, drawn around 0,0, at each of these places. */
  repeated(part: string, [first, ...others]: [x: number, y: number][]): string {
    if (!first) return ''
    const id = `m${this.parts++}`
    const copies = others.map(([x, y]) => `<use href="#${id}" x="${x - first[0]}" y="${y - first[1]}"/>`)
    return `<g id="${id}" transform="translate(${first[0]} ${first[1]})">${part}</g>${copies.join('')}`
  }

  /** Shows only what lies within the outline `d`. */
  within(d: string, content: string): string {
    const id = this.define('clipPath', '', `<path d="${d}"/>`)
    return `<g clip-path="url(#${id})">${content}</g>`
  }

  finish(width: number, height: number, content: string): string {
    const defs = this.definitions && `<defs>${this.definitions}</defs>`
    return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}" font-family="${FONT}">${defs}${content}</svg>`
  }

  /** A colour may carry its transparency as "#rrggbbaa". */
  private paint(kind: string, attributes: string, colours: string[]): string {
    const stops = colours.map(
      (colour, i) => `<stop${i ? ` offset="${+(i / (colours.length - 1)).toFixed(2)}"` : ''} stop-color="${colour}"/>`,
    )
    return `url(#${this.define(kind, attributes, stops.join(''))})`
  }

  private define(kind: string, attributes: string, content: string): string {
    const key = kind + attributes + content
    let id = this.ids.get(key)
    if (!id) {
      id = `d${this.ids.size}`
      this.ids.set(key, id)
      this.definitions += `<${kind} id="${id}"${attributes && ' ' + attributes}>${content}</${kind}>`
    }
    return id
  }
}
