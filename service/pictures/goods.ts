import { Dice } from '../world/dice'
import { mix, shade, tint } from './colour'
import { character, portrait, type Character } from './figure/figure'
import { Canvas, circle, ellipse, group, line, path, rect, sparkle, star, text } from './svg'

/** Each is drawn on a field of 400 × 400 whose floor lies at y = 350. */
type Ware = (canvas: Canvas, seed: string) => Character

const WARES: Ware[] = [
  function displayCase(canvas, seed) {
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
  function keyring(canvas, seed) {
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
  function cushion(canvas, seed) {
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
  function toteBag(canvas, seed) {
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
  function mug(canvas, seed) {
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
  function phoneStand(canvas, seed) {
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
  function poster(canvas, seed) {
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
  function puzzle(canvas, seed) {
    const { look, drawing } = portrait(canvas, seed)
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
]

/** What a collector's shop sells besides figures. */
export function drawGoods(seed: string): string {
  const canvas = new Canvas()
  // Neighbours in a list shall differ in kind: a plain number takes its turn.
  const turn = /^\d{1,9}$/.test(seed) ? Number(seed) : new Dice(`goods ${seed}`).between(0, WARES.length - 1)
  const { look, drawing } = WARES[turn % WARES.length]!(canvas, `goods ${seed}`)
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
