/*
 * Turns a seed into a picture of a thing for sale with a figure on it. `drawGoods` reads the kind
 * from the seed, or lets a number or a dice choose it, and calls that entry of the table. The
 * entry gets the figure and its look from `character` or `portrait`, draws the thing around it in
 * the look's colours, and hands both back. The look then colours the backdrop, which is why the
 * ware is drawn before the picture is put together. One canvas serves the whole picture, and the
 * order in which strings are joined is the order of painting.
 */
import { Dice } from '../world/dice'
import { mix, shade, tint } from './colour'
import { character, portrait, type Character } from './figure/figure'
import type { Look } from './figure/look'
import { TEACUP } from './figure/seats'
import { Canvas, circle, ellipse, group, heart, line, path, rays, rect, sparkle, star, text } from './svg'

/**
 * A circle of radius 72 written as a path of two half arcs, because it is needed both as a filled
 * shape and as the outline given to `canvas.within`. Sharing it keeps the field and the bounds of
 * the figure the same. The rim shows as the 8 units between it and the circle of 80.
 */
const ROUND = 'M0-72A72 72 0 1 1 0 72A72 72 0 1 1 0-72Z'
/** A round tin badge, its middle at 0,0. */
const badge = (canvas: Canvas, look: Look, drawing: string) =>
  circle(0, 4, 80, '#43205c', 'opacity=".16"') +
  circle(0, 0, 80, canvas.fade(['#fff0b8', '#d99b34'], 'slant')) +
  path(ROUND, canvas.fade([tint(look.backdrop, 0.5), mix(look.backdrop, look.main, 0.4)])) +
  canvas.within(ROUND, group('translate(0 20) scale(.6)', drawing)) +
  path('M-52-34Q-32-62 2-66', 'none', 'stroke="#fff" stroke-width="7" stroke-linecap="round" opacity=".7"')

/**
 * The kinds that turn up when the seed names none; the other wares appear only when asked for by
 * name. The order counts: a number is taken modulo the length, so adding, removing or moving an
 * entry changes what existing numbers show.
 */
const IN_TURN = ['case', 'keyring', 'cushion', 'bag', 'mug', 'stand', 'poster', 'puzzle'] as const

/** Each is drawn on a field of 400 × 400 whose floor lies at y = 350. */
type Ware = (canvas: Canvas, seed: string) => Character

/**
 * The keys are the words a seed may begin with, so renaming one changes what such seeds draw.
 * `satisfies` checks each entry against `Ware` and still keeps the exact keys, which lets `keyof
 * typeof WARES` reject a misspelt name in `IN_TURN` at the lookup.
 */
const WARES = {
  // The figure is painted between the back and the front: pane and base first, then the edges and
  // the slanting gleam over it, so that it seems to stand inside.
  case(canvas, seed) {
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing:
        path('M84 84L112 56H316V318L288 346H84Z', '#fff', 'opacity=".4"') +
        path('M84 310H288L316 284V318L288 346H84Z', canvas.vinyl(shade(look.main, 0.1))) +
        group('translate(194 318) scale(.74)', drawing) +
        path(
          'M84 84H288V346H84ZM288 84L316 56V318L288 346M84 84L112 56H316',
          'none',
          'stroke="#fff" stroke-width="5" stroke-linejoin="round" opacity=".95"',
        ) +
        path('M96 200L190 96H226L96 240Z', '#fff', 'opacity=".35"'),
    }
  },
  // The dashes, 1 long with gaps of 15, break the line of 32 into links that start at 92 and 108.
  // The hole at the top is not cut out but painted in the backdrop's colour.
  keyring(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        circle(200, 62, 30, 'none', 'stroke="#c9a24a" stroke-width="9"') +
        line('M200 92V124', '#e2bf69', 12, 'stroke-dasharray="1 15"') +
        path('M200 116C300 116 334 170 334 236S290 350 200 350S66 304 66 236S100 116 200 116Z', '#fff', 'opacity=".85"') +
        circle(200, 134, 8, look.backdrop) +
        group('translate(200 250) scale(.9)', drawing),
    }
  },
  // The dashed seam is a second, smaller outline of the same form. It isn't derived from the
  // first, so a change to the cushion's shape has to be made in both.
  cushion(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        path(
          'M70 126Q60 84 104 94Q200 114 296 94Q340 84 330 126Q312 222 330 310Q340 354 296 344Q200 326 104 344Q60 354 70 310Q88 222 70 126Z',
          canvas.vinyl(look.second),
        ) +
        path(
          'M88 136Q84 108 112 112Q200 128 288 112Q316 108 312 136Q298 222 312 300Q316 328 288 324Q200 310 112 324Q84 328 88 300Q102 222 88 136Z',
          'none',
          `stroke="${look.main}" stroke-width="4" stroke-dasharray="9 9"`,
        ) +
        group('translate(200 232) scale(.8)', drawing),
    }
  },
  // The handle ends at y = 150 and the bag begins at 134, so the bag, painted later, hides both
  // ends.
  bag(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        line('M140 150C140 20 260 20 260 150', shade(look.main, 0.1), 15) +
        path('M84 134H316L330 336Q330 350 316 350H84Q70 350 70 336Z', canvas.vinyl('#fff6e6')) +
        path('M84 134H316L318 156H82Z', look.main) +
        group('translate(200 250) scale(.72)', drawing) +
        text(200, 338, 19, look.main, 'VEXO CLUB', 'text-anchor="middle" font-weight="900" letter-spacing="4"'),
    }
  },
  // The handle goes under the body, whose right edge at 302 covers its ends at 290 and 284. The
  // opening is centred on 188, halfway between the sides at 74 and 302, and its half width of 114
  // matches them. The drink is a smaller ellipse 4 lower, which leaves a rim.
  mug(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        line('M290 170C372 158 372 296 284 286', shade(look.main, 0.12), 24) +
        path('M74 120H302V292Q302 350 244 350H132Q74 350 74 292Z', canvas.vinyl(look.main)) +
        ellipse(188, 120, 114, 24, tint(look.main, 0.55)) +
        ellipse(188, 124, 98, 17, '#8a5138') +
        group('translate(188 246) scale(.74)', drawing) +
        line('M150 84Q136 66 152 50T150 18M214 84Q200 66 216 50T214 18', '#fff', 8, 'opacity=".7"'),
    }
  },
  // Only the phone is tilted. It reaches down to 334 before the turn, while the block starts at
  // 312 and is painted later, so the phone seems to stand in it. The figure comes last, in front
  // of both.
  stand(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        group(
          'rotate(-5 200 200)',
          rect(118, 34, 168, 300, 24, '#39334a') +
            rect(127, 43, 150, 282, 17, canvas.fade([tint(look.main, 0.5), look.main])) +
            text(202, 104, 38, '#fff', '20:25', 'text-anchor="middle" font-weight="700"') +
            rect(178, 52, 48, 10, 5, '#39334a'),
        ) +
        path('M86 312H314Q330 312 330 330T314 350H86Q70 350 70 330T86 312Z', canvas.vinyl(look.accent)) +
        group('translate(200 244) scale(.76)', drawing),
    }
  },
  // The picture ends at y = 302 and the sheet at 352, which leaves a white margin for the words.
  // The figure's origin at 296 keeps its feet just inside the picture. The strip along the top is
  // last, to cover the sheet's upper edge.
  poster(canvas, seed) {
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing:
        rect(84, 34, 232, 318, 4, '#ffffff') +
        rect(96, 46, 208, 256, 0, canvas.fade([mix(look.backdrop, look.main, 0.7), tint(look.backdrop, 0.3)])) +
        circle(200, 170, 82, '#fff', 'opacity=".4"') +
        group('translate(200 296) scale(.74)', drawing) +
        text(200, 336, 23, look.accent, 'DREAM DAY', 'text-anchor="middle" font-weight="900" letter-spacing="3"') +
        line('M76 34H324', shade(look.main, 0.3), 12),
    }
  },
  puzzle(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    // Two cuts run down, at x = 150 and 250, and two across, at y = 160 and 256, each with knobs.
    // They are painted over the figure so that it is divided too. The frame follows them: its
    // stroke, 8 wide around x = 58, covers 54 to 62 and so hides the ends that start at 60.
    const cuts =
      'M150 70V110Q130 108 130 122T150 134V350M250 70V200Q270 198 270 212T250 224V350M60 160H100Q98 180 112 180T124 160H340M60 256H190Q188 236 202 236T214 256H340'
    return {
      look,
      drawing:
        rect(58, 68, 284, 284, 12, canvas.fade([tint(look.backdrop, 0.4), look.main])) +
        star(96, 108, 16, look.second) +
        star(306, 310, 18, look.second) +
        group('translate(200 228) scale(1.02)', drawing) +
        line(cuts, '#fff', 3.5, 'opacity=".75"') +
        rect(58, 68, 284, 284, 12, 'none', 'stroke="#fff" stroke-width="8"'),
    }
  },
  /** A toy to hug: seams, a round belly, and the shop's tag at its side. */
  plush(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    // An animal is sewn in its own fur; a child or a hooded figure gets a body in the main colour
    // of its clothes.
    const fur = look.kind === 'animal' ? look.skin : look.main
    // One paint for belly, arms and feet, so that they look cut from the same cloth.
    const cloth = canvas.glow([tint(fur, 0.3), fur, shade(fur, 0.12)])
    // The soles take the animal's trim unless it is pure white, and then the second colour, as
    // they do for everybody else. The comparison is with the exact string, so white written as
    // "#fff" would pass as a colour.
    const pad = look.kind === 'animal' && look.trim !== '#ffffff' ? look.trim : look.second
    const seam = `stroke="${shade(fur, 0.28)}" stroke-width="3" stroke-dasharray="7 6"`
    // The limbs are drawn for one side, measured from an axis at x = 0, and the group then moves
    // that axis to 200: a foot at 66 comes to lie at 266 and its twin at 134. The head is painted
    // after the body and hides the join.
    return {
      look,
      drawing:
        ellipse(200, 284, 84, 76, cloth) +
        group(
          'translate(200 0)',
          canvas.mirrored(
            ellipse(88, 262, 24, 44, cloth, 'transform="rotate(-38 88 262)"') +
              ellipse(66, 330, 38, 34, cloth) +
              ellipse(68, 333, 21, 19, pad),
          ),
        ) +
        ellipse(200, 290, 46, 44, tint(fur, 0.45)) +
        ellipse(200, 290, 46, 44, 'none', seam) +
        group('translate(200 168) scale(1.08)', drawing) +
        line('M284 250L316 262', '#c9a98a', 3) +
        path('M312 252L350 262L342 298L304 288Z', '#fff', `stroke="${look.accent}" stroke-width="3" stroke-linejoin="round"`) +
        heart(327, 275, 10, look.accent),
    }
  },
  /** Large, on a pedestal with its name on a plate. */
  statue(canvas, seed) {
    const { look, drawing } = character(canvas, seed)
    // The pedestal's side and top are both derived from this one darkened colour, so they stay
    // related whatever the clothes are. The figure's origin at 296 lies within the top ellipse,
    // which spans 277 to 303.
    const stone = shade(look.main, 0.3)
    return {
      look,
      drawing:
        path(rays(200, 170, 300), '#fff', 'opacity=".22"') +
        path('M92 290H308L322 352H78Z', canvas.fade([tint(stone, 0.25), stone], 'down')) +
        ellipse(200, 290, 108, 13, tint(stone, 0.4)) +
        group('translate(200 296) scale(.86)', drawing) +
        rect(142, 314, 116, 26, 5, canvas.fade(['#fff0b8', '#e9ae3c'], 'slant')) +
        star(200, 327, 9, '#b5761c') +
        star(172, 327, 6, '#b5761c') +
        star(228, 327, 6, '#b5761c'),
    }
  },
  // The portrait comes last and overlaps the shoulders, which start at y = 226. The base at 326
  // likewise covers the lower end of the foot above it, at 330.
  bust(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        path('M110 300C112 246 150 226 200 226S288 246 290 300Q200 326 110 300Z', canvas.vinyl(look.main)) +
        path('M166 300H234L246 330H154Z', canvas.vinyl('#e9ae3c')) +
        rect(122, 326, 156, 26, 8, canvas.vinyl('#5b4a6b')) +
        group('translate(200 174) scale(1.16)', drawing),
    }
  },
  /** The lights are off. */
  glow(canvas, seed) {
    // The rectangle fills the whole field and so hides the backdrop and the shadow that
    // `drawGoods` paints first; its two sparkles come later and stay visible. In the colours with
    // eight digits the last two are the opacity: the glow ends in 00 and so melts into the dark
    // without an edge.
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing:
        rect(0, 0, 400, 400, 0, canvas.fade(['#1d2550', '#3a3f86'])) +
        circle(200, 200, 190, canvas.glow(['#b8ffd9e0', '#7dffc880', '#7dffc800'])) +
        ellipse(200, 352, 130, 18, '#8dffd0', 'opacity=".5"') +
        canvas.repeated(star(0, 0, 8, '#d6ffe9'), [
          [52, 70],
          [346, 58],
          [372, 196],
          [30, 214],
          [330, 322],
        ]) +
        group('translate(200 350)', drawing),
    }
  },
  /** Hangs from a strap. */
  charm(canvas, seed) {
    // Strap and ring come before the figure, so that its head may overlap them where it is tall.
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing:
        path('M200 92C150 70 158 14 200 14S250 70 200 92', 'none', `stroke="${look.accent}" stroke-width="9"`) +
        circle(200, 88, 13, 'none', 'stroke="#d9b25a" stroke-width="6"') +
        circle(166, 40, 9, look.second) +
        circle(234, 40, 9, look.main) +
        group('translate(200 344) scale(.84)', drawing) +
        star(318, 96, 19, '#ffd045') +
        line('M226 82Q280 70 312 88', '#d9b25a', 4),
    }
  },
  // `badge` inside the body is the function at the top, not this method, since a method's name is
  // no variable in its own body. The scale makes the radius 80 × 2.05 = 164, so the badge spans 36
  // to 364 across.
  badge(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return { look, drawing: group('translate(200 206) scale(2.05)', badge(canvas, look, drawing)) }
  },
  badges(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    // Moves the emblem together with its disc, so an emblem is drawn around 0,0 and not at its
    // place in the picture.
    const small = (x: number, y: number, emblem: string, colour: string) =>
      group(
        `translate(${x} ${y})`,
        circle(0, 4, 48, '#43205c', 'opacity=".16"') +
          circle(0, 0, 48, canvas.fade(['#fff0b8', '#d99b34'], 'slant')) +
          circle(0, 0, 41, canvas.vinyl(colour)) +
          emblem,
      )
    // The large badge is last because it overlaps the small ones: its radius is 80 × 1.6 = 128,
    // and with 48 for a small one they would need 176 between their middles, but the first is only
    // about 156 away.
    return {
      look,
      drawing:
        small(82, 102, star(0, 0, 25, '#fff'), look.accent) +
        small(318, 102, heart(0, 4, 22, '#fff'), look.main) +
        small(72, 304, heart(0, 4, 22, look.accent), look.second) +
        small(328, 304, star(0, 0, 25, '#fff'), look.accent) +
        group('translate(200 204) scale(1.6)', badge(canvas, look, drawing)),
    }
  },
  /** Printed on clear plastic that stands by itself. */
  standee(canvas, seed) {
    // The clear sheet lies behind the figure and a streak of light in front of it, which puts the
    // figure within the plastic.
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing:
        path('M104 316V140Q104 30 200 30T296 140V316Z', '#fff', 'opacity=".72" stroke="#fff" stroke-width="6"') +
        ellipse(200, 330, 128, 21, canvas.fade(['#ffffff', tint(look.accent, 0.35)], 'right')) +
        ellipse(200, 324, 118, 15, tint(look.accent, 0.7)) +
        group('translate(200 318) scale(.84)', drawing) +
        path('M120 200L196 44H222L120 250Z', '#fff', 'opacity=".4"'),
    }
  },
  // Like `glow` it covers the whole field with its own night, and the light ends fully
  // transparent. The cable runs to x = 400, the edge of the picture, so that it seems to go on.
  lamp(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        rect(0, 0, 400, 400, 0, canvas.fade(['#4b3d6e', '#8a5f7d'])) +
        circle(200, 190, 196, canvas.glow(['#fff2b8f0', '#ffd98a90', '#ffd98a00'])) +
        rect(112, 306, 176, 44, 16, canvas.vinyl('#b98258')) +
        circle(200, 328, 8, '#ffe27a') +
        line('M288 332Q340 336 400 352', '#5a4a63', 6) +
        group('translate(200 218) scale(1.2)', drawing),
    }
  },
  // The notches are half circles of radius 20, from y = 168 to 208. Their sweep flag of 0 makes
  // them bite inwards; with 1 they would bulge out. The words are centred on 314, about the middle
  // of the stub between the dotted line at 262 and the edge at 364.
  ticket(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing: group(
        'rotate(-8 200 200)',
        path(
          'M36 112H364V168A20 20 0 0 0 364 208V288H36V208A20 20 0 0 0 36 168Z',
          canvas.fade(['#ffc4e4', '#c9d2ff', '#b8f5e6', '#fff0b0', '#ffc4e4'], 'slant'),
          'stroke="#fff" stroke-width="5"',
        ) +
          line('M262 124V280', '#fff', 5, 'stroke-dasharray="2 13"') +
          group('translate(148 210) scale(.76)', drawing) +
          text(314, 196, 28, look.accent, 'ADMIT', 'text-anchor="middle" font-weight="900"') +
          text(314, 236, 42, look.accent, 'ONE', 'text-anchor="middle" font-weight="900"'),
      ),
    }
  },
  // Everything is in one group, so that ribbon, card and figure tilt together. The tassel comes
  // before the card and is partly hidden by it.
  bookmark(canvas, seed) {
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing: group(
        'rotate(9 200 200)',
        line('M200 60Q214 26 250 22T290 60', look.accent, 5) +
          path('M284 56H298L306 112H276Z', look.accent) +
          rect(118, 46, 164, 316, 20, canvas.fade(['#fff3c4', '#e3b04a', '#fbe3a0'], 'slant')) +
          rect(130, 78, 140, 272, 12, canvas.fade([tint(look.main, 0.3), tint(look.backdrop, 0.3)])) +
          circle(200, 62, 8, '#8a5f2e') +
          group('translate(200 334) scale(.68)', drawing) +
          star(156, 112, 10, '#fff') +
          star(244, 104, 8, '#fff'),
      ),
    }
  },
  // The postmark is painted after the stamp and overlaps it on purpose: its right side reaches 286
  // + 25 = 311, and the stamp starts at 300.
  postcard(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing: group(
        'rotate(-5 200 200)',
        rect(30, 82, 340, 244, 6, '#fffdf6') +
          rect(44, 96, 172, 216, 3, canvas.fade([tint(look.main, 0.25), tint(look.backdrop, 0.2)])) +
          group('translate(130 222) scale(.72)', drawing) +
          rect(300, 98, 52, 60, 2, tint(look.accent, 0.4), `stroke="${look.accent}" stroke-width="3" stroke-dasharray="5 4"`) +
          heart(326, 128, 13, '#fff') +
          circle(286, 140, 25, 'none', 'stroke="#9a8fa8" stroke-width="3" opacity=".6"') +
          line('M236 204H352M236 238H352M236 272H320', '#d8ccd6', 4),
      ),
    }
  },
  stickers(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
    // Here `x` and `y` place only the white disc. The part isn't moved, so it has to carry the
    // same position in its own coordinates, unlike the emblems in `badges`.
    const sticker = (x: number, y: number, part: string) => circle(x, y, 40, '#fff') + part
    return {
      look,
      drawing:
        rect(54, 30, 292, 326, 14, canvas.fade([tint(look.main, 0.55), tint(look.accent, 0.55)], 'slant')) +
        group('translate(200 158) scale(1.12)', circle(0, -8, 108, '#fff') + group('scale(.86)', drawing)) +
        sticker(106, 300, heart(106, 304, 21, look.accent)) +
        sticker(200, 308, star(200, 308, 26, '#ffc93c')) +
        sticker(294, 300, circle(294, 300, 26, look.main) + circle(286, 296, 4, '#fff') + circle(302, 296, 4, '#fff')) +
        path('M346 300V342Q346 356 332 356H290Z', '#fff', 'opacity=".9"'),
    }
  },
  /** Five cards in foil. */
  pack(canvas, seed) {
    // The label is painted over the figure, whose origin at y = 292 is also the label's upper
    // edge, so anything lower in the middle disappears behind it.
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing: group(
        'rotate(4 200 200)',
        rect(92, 26, 216, 330, 4, canvas.fade([tint(look.main, 0.5), look.main, tint(look.accent, 0.3), look.main], 'slant')) +
          path(rays(200, 190, 104), '#fff', 'opacity=".35"') +
          path('M92 26H308V50H92ZM92 332H308V356H92Z', '#fff', 'opacity=".45"') +
          line('M98 38H304M98 344H304', shade(look.main, 0.2), 18, 'stroke-dasharray="2 6" opacity=".35"') +
          group('translate(200 292) scale(.74)', drawing) +
          rect(116, 292, 168, 34, 17, look.accent) +
          text(200, 317, 22, '#fff', '闪卡 5 张', 'text-anchor="middle" font-weight="900"'),
      ),
    }
  },
  /** With the painter's name on a card. */
  signed(canvas, seed) {
    // The figure stands left of the middle, at 180, to make room for the card, which comes later
    // and lies in front of it.
    const { look, drawing } = character(canvas, seed)
    return {
      look,
      drawing:
        group('translate(180 350) scale(1.1)', drawing) +
        group(
          'rotate(8 320 306)',
          rect(262, 262, 116, 82, 7, '#fffdf6', 'stroke="#e9ae3c" stroke-width="4"') +
            line('M280 316C292 276 300 276 298 306S318 290 322 302T344 296L360 290', '#3b3560', 5),
        ),
    }
  },
  /** A corner of its world stands with it: a garden. */
  garden(canvas, seed) {
    // The third argument has the place of a seat, as with the cup in `tea`. This one returns an
    // empty string and so adds nothing to the drawing.
    const { look, drawing } = character(canvas, seed, () => '')
    // Grows upwards from 0,0, so that a group can plant it by its foot. The flowers are joined
    // after the figure and stand in front of it; those lower down are smaller and come after their
    // neighbours.
    const flower = (colour: string) =>
      line('M0 0V-34', '#5fae54', 6) +
      canvas.repeated(circle(0, 0, 11, colour), [
        [0, -56],
        [13, -47],
        [8, -32],
        [-8, -32],
        [-13, -47],
      ]) +
      circle(0, -43, 8, '#ffd045')
    return {
      look,
      drawing:
        path('M70 330V210Q70 62 200 62T330 210V330', 'none', 'stroke="#fff" stroke-width="12"') +
        canvas.repeated(path('M0 0C-20-8-22-26-12-34C2-26 6-12 0 0Z', '#79c268'), [
          [76, 240],
          [92, 160],
          [140, 100],
          [270, 104],
          [322, 168],
          [338, 250],
        ]) +
        ellipse(200, 344, 168, 26, canvas.vinyl('#8ccf73')) +
        group('translate(200 340) scale(.84)', drawing) +
        group('translate(74 346)', flower(tint(look.accent, 0.25))) +
        group('translate(112 360) scale(.8)', flower('#ffffff')) +
        group('translate(326 346)', flower(tint(look.main, 0.2))) +
        group('translate(288 362) scale(.8)', flower('#ffb3c7')),
    }
  },
  /** In its cup, with something sweet beside it. */
  tea(canvas, seed) {
    const { look, drawing } = character(canvas, seed, TEACUP)
    // Stands on y = 0 and is 34 high. The three layers overlap by 2, the top ending at -19 where
    // the filling starts at -21, so no gap shows between them.
    const macaron = (colour: string) =>
      rect(-24, -34, 48, 15, 8, canvas.vinyl(colour)) +
      rect(-22, -21, 44, 8, 3, '#fff6e6') +
      rect(-24, -15, 48, 15, 8, canvas.vinyl(colour))
    return {
      look,
      drawing:
        ellipse(200, 346, 176, 24, '#fffdf8') +
        group('translate(200 344) scale(1.04)', drawing) +
        group('translate(58 352)', macaron(tint(look.accent, 0.3))) +
        group('translate(344 352)', macaron(tint(look.main, 0.3))),
    }
  },
  /** All sorts of things, wrapped up. */
  present(canvas, seed) {
    // The figure, the ball and the star come before the box, which hides what lies below its edge
    // at y = 214. The ball, from 192 to 240, therefore only peeps out.
    const { look, drawing } = portrait(canvas, seed)
    return {
      look,
      drawing:
        group('translate(200 170) scale(.98)', drawing) +
        circle(92, 216, 24, canvas.vinyl('#ffc93c')) +
        star(316, 196, 28, '#ffc93c') +
        path('M84 214H316L330 336Q330 350 316 350H84Q70 350 70 336Z', canvas.vinyl(look.accent)) +
        path('M84 214H316L318 240H82Z', tint(look.accent, 0.35)) +
        rect(184, 214, 32, 136, 0, look.second) +
        path(
          'M200 236C150 194 132 252 200 244C268 252 250 194 200 236Z',
          look.second,
          `stroke="${shade(look.second, 0.15)}" stroke-width="3"`,
        ),
    }
  },
} satisfies Record<string, Ware>

/** What a collector's shop sells besides figures. A seed may begin with what it is, "mug-17". */
export function drawGoods(seed: string): string {
  const canvas = new Canvas()
  // The part before the first dash, or the whole seed if it has none: "mug-17" and "mug" both give
  // "mug", and "17" gives "17", which is no ware.
  const kind = seed.split('-', 1)[0]
  // Neighbours in a list shall differ in kind: a plain number takes its turn.
  const turn = /^\d{1,9}$/.test(seed) ? Number(seed) : new Dice(`goods ${seed}`).between(0, IN_TURN.length - 1)
  // A named kind wins over the turn. Otherwise 9 gives 9 % 8 = 1, a keyring, and 10 a cushion.
  // Only own keys count, so a seed such as "constructor-1" isn't taken for a ware. The remainder
  // is always a valid place, which is what the `!` relies on.
  const ware = Object.hasOwn(WARES, kind) ? (kind as keyof typeof WARES) : IN_TURN[turn % IN_TURN.length]!
  // The ware is given the entire seed, kind included, so "mug-17" and "bag-17" pass on different
  // seeds although they share a number.
  const { look, drawing } = WARES[ware](canvas, `goods ${seed}`)
  // Painted from back to front: backdrop, a pale floor, a soft shadow just below the floor line of
  // 350, the ware, and two sparkles over everything. A ware that brings its own background can
  // thus replace all but the sparkles.
  return canvas.finish(
    400,
    400,
    rect(0, 0, 400, 400, 0, canvas.fade([tint(look.backdrop, 0.5), look.backdrop])) +
      ellipse(200, 376, 240, 62, tint(look.backdrop, 0.6), 'opacity=".7"') +
      ellipse(200, 352, 156, 15, canvas.glow(['#43205c80', '#43205c00'])) +
      drawing +
      sparkle(46, 70, 15, '#fff') +
      sparkle(358, 112, 12, '#fff'),
  )
}
