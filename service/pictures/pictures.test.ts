/*
 * Tests the pictures through drawPicture alone, the way a request would reach them. Numbered
 * seeds, named heroes and single known keys run through the same check of the markup, expectSound,
 * and some also through a limit on size. Further tests compare whole SVG strings to show that a
 * path is stable and that seeds differ, and feed in odd paths.
 */
import { describe, expect, it } from 'vitest'
import { heroes, pictureOf } from '../world/goods/heroes'
import { cast } from './figure/cast'
import { drawPicture } from './index'

/**
 * "nowhere" has no entry in the table of families and stands for paths that fall back to a figure.
 */
const FAMILIES = [
  'figure',
  'box',
  'series',
  'banner',
  'notice',
  'card',
  'ip',
  'avatar',
  'goods',
  'household',
  'tier',
  'icon',
  'new-home',
  'empty',
  'badge',
  'nowhere',
]
const WARES = [
  'case',
  'keyring',
  'cushion',
  'bag',
  'mug',
  'stand',
  'poster',
  'puzzle',
  'plush',
  'statue',
  'bust',
  'glow',
  'charm',
  'badge',
  'badges',
  'standee',
  'lamp',
  'ticket',
  'bookmark',
  'postcard',
  'stickers',
  'pack',
  'signed',
  'garden',
  'tea',
  'present',
]
/**
 * Keys with a picture of their own, which the numbered seeds from 0 to 149 don't reach.
 */
const KNOWN = [
  'tier/SP',
  'tier/lastlast',
  'icon/home',
  'icon/home-active',
  'new-home/logo',
  'new-home/calendar',
  'new-home/guzi-modal',
  'new-home/recommend-title',
  'new-home/roll-bg',
  'blind-box/cards',
  'blind-box/guzi',
  'blind-box/new',
  'blind-box/new-trailer',
  'blind-box/fun-mode',
  'order/status-bar',
  'order/parcel',
  'order/city',
  'order/score-3-active',
  'contact/vexo',
  'icon/rider-round',
]

/** Reads the picture as strictly as a browser reads an image: every tag closed, every reference met. */
function expectSound(svg: string) {
  // A stack of open tags: a closing tag must match the one opened last, and a tag that closes
  // itself never gets on it.
  const open: string[] = []
  // Well-formed tags are replaced by nothing, so a stray bracket or an attribute without double
  // quotes stays behind in `rest` and fails below.
  const rest = svg.replace(/<(\/?)([a-zA-Z]+)((?: [\w:-]+="[^"<]*")*)(\/?)>/g, (_, closing, name, _attributes, empty) => {
    if (closing) expect(open.pop()).toBe(name)
    else if (!empty) open.push(name)
    return ''
  })
  expect(open).toEqual([])
  // What remains is the text between tags: no brackets, no bare "&", no control characters, line
  // breaks included, and no half of a surrogate pair. The `u` flag makes a whole pair count as one
  // character, so emoji pass.
  expect(rest).not.toMatch(/[<>]|&(?!(amp|lt|gt|quot|#39);)|\p{Cc}|\p{Cs}/u)
  // A sum that went wrong shows up in the markup as one of these words.
  expect(svg).not.toMatch(/NaN|undefined|Infinity|<script|\son\w+=/)

  const ids = Array.from(svg.matchAll(/ id="([^"]+)"/g), ([, id]) => id)
  expect(new Set(ids).size).toBe(ids.length)
  const references = Array.from(svg.matchAll(/url\(([^)]*)\)|href="([^"]*)"/g), ([, paint, part]) => paint ?? part)
  // Cuts the "#" off, so "url(#a)" looks for the id "a". An address outside the picture fails as
  // well, since no id matches it.
  expect(references.filter((reference) => !ids.includes(reference?.slice(1)))).toEqual([])
}

describe('drawPicture', () => {
  it.each(FAMILIES)('draws sound and light pictures for %s', (family) => {
    for (let seed = 0; seed < 150; seed++) {
      const svg = drawPicture(`${family}/${seed}.png`)
      expectSound(svg)
      // Counts characters of the string, not bytes.
      expect(svg.length).toBeLessThan(12_000)
    }
  })

  it.each(heroes)('knows %s in whatever is made of it', (hero) => {
    const kinds = ['figure', 'box', 'series', 'banner', 'card/SP', 'ip', ...WARES.map((ware) => `goods/${ware}`)]
    for (const kind of kinds) {
      for (const which of [1, 2, 100_017]) {
        // pictureOf gives an address for the page; without "/img/" it begins with the family, as
        // drawPicture needs it.
        const svg = drawPicture(pictureOf(kind, `${hero} 夏日版`, which).replace('/img/', ''))
        expectSound(svg)
        expect(svg.length, kind).toBeLessThan(12_000)
        // The hero's own skin colour in the markup is the sign that the name was recognised among
        // the other words.
        expect(svg, kind).toContain(cast[hero].skin)
      }
    }
  })

  it.each(KNOWN)('draws %s', (path) => expectSound(drawPicture(path)))

  it('gives a path always the same picture, whatever its extension, and another seed another one', () => {
    expect(drawPicture('figure/17.png')).toBe(drawPicture('/figure/17.webp?x=1'))
    expect(drawPicture('tier/sp')).toBe(drawPicture('tier/SP.png'))
    for (const family of ['figure', 'box', 'series', 'banner', 'card', 'ip', 'avatar', 'goods']) {
      const pictures = Array.from({ length: 80 }, (_, seed) => drawPicture(`${family}/${seed}`))
      // A set of 80 different strings from 80 seeds means that no two seeds share a picture.
      expect(new Set(pictures).size, family).toBe(80)
    }
  })

  it('lets nothing of a hostile path into the markup', () => {
    // Raw and escaped markup, control characters, half a surrogate pair, a broken escape, names
    // that plain objects inherit, a path that climbs, nothing at all, and a line break.
    const attacks = [
      '"><x>&',
      '<b>&"\'',
      '%3Cb%3E%26',
      '%00\u0001\ud800a',
      '%E0%A4%A',
      'constructor',
      '__proto__',
      '../../x',
      '',
      '\n<a>',
    ]
    for (const family of [...FAMILIES, '<b>', 'constructor', '']) {
      for (const attack of attacks) expectSound(drawPicture(`${family}/${attack}`))
    }
    // Shows that the words are still drawn: "%3Cb%3E%26" is decoded to "<b>&" and then written as
    // entities, not dropped.
    expect(drawPicture('badge/%3Cb%3E%26')).toContain('&lt;b&gt;&amp;')
  })
})
