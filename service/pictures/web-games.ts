/*
 * Draws covers of 330 by 250 as SVG text. A key picks a scene, which is two colours and a function
 * that draws on a shared Canvas. The ground, a pale disc and a hill are derived from the scene's
 * colours and painted first, so that the scene stands in front of them.
 */
import { shade, tint } from './colour'
import { character, portrait } from './figure/figure'
import { Canvas, circle, ellipse, group, path, rect, sparkle, star } from './svg'

const coin = (canvas: Canvas, x: number, y: number, size: number) =>
  group(`translate(${x} ${y}) scale(${size})`, circle(0, 0, 20, canvas.vinyl('#ffc53d')) + star(0, 0, 9, '#fff3b8'))

/**
 * The content is drawn around the card's own centre and turns with it. The blue field leaves a
 * white rim of 7 on all sides.
 */
const card = (canvas: Canvas, x: number, y: number, turn: number, content: string) =>
  group(
    `translate(${x} ${y}) rotate(${turn})`,
    rect(-44, -56, 88, 112, 14, '#fff') + rect(-37, -49, 74, 98, 9, canvas.fade(['#bfe9ff', '#e6fbff'])) + content,
  )

const scenes: Record<string, { colours: string[]; draw: (canvas: Canvas) => string }> = {
  catch: {
    colours: ['#ff7a5c', '#ffc06a'],
    draw: (canvas) =>
      group('translate(170 256) scale(.72)', character(canvas, 'catcher').drawing) +
      coin(canvas, 62, 70, 1.2) +
      coin(canvas, 276, 110, 1) +
      coin(canvas, 106, 128, 0.8) +
      coin(canvas, 246, 46, 1.3),
  },
  merge: {
    colours: ['#8a6bff', '#f59ad0'],
    draw: (canvas) =>
      group('translate(70 186) scale(.34)', portrait(canvas, 'merge1').drawing) +
      group('translate(142 170) scale(.46)', portrait(canvas, 'merge2').drawing) +
      group('translate(242 148) scale(.72)', portrait(canvas, 'merge5').drawing) +
      sparkle(110, 84, 16, '#fff') +
      sparkle(182, 62, 11, '#fff'),
  },
  pairs: {
    colours: ['#2f9bf0', '#7ee0d8'],
    // One face goes into both cards, which is what makes them a pair.
    draw: (canvas) => {
      const face = group('translate(0 6) scale(.34)', portrait(canvas, 'pair2').drawing)
      return (
        card(canvas, 108, 140, -10, face) +
        card(canvas, 222, 140, 10, face) +
        sparkle(165, 60, 18, '#fff') +
        sparkle(292, 62, 11, '#fff')
      )
    },
  },
  peek: {
    colours: ['#26a884', '#b6dd6a'],
    // The order makes the heads look out of a hole: the dark opening, then the head cut off along
    // its rim, then the front. In the middle the cut is at y = 206 and the front begins at 204, so
    // no gap shows between them.
    draw: (canvas) =>
      [80, 165, 250]
        .map((x, place) => {
          // The middle head comes up 38 higher than its neighbours.
          const head = group(`translate(${x} ${place === 1 ? 128 : 166}) scale(.4)`, portrait(canvas, `peek${place}`).drawing)
          return (
            ellipse(x, 196, 42, 12, '#0c5a44') +
            canvas.within(`M${x - 60} 0H${x + 60}V196Q${x} 216 ${x - 60} 196Z`, head) +
            path(`M${x - 46} 194Q${x} 214 ${x + 46} 194V226H${x - 46}Z`, canvas.vinyl('#1d8c6d'))
          )
        })
        .join(''),
  },
}

/** The cover of a web game. */
export function drawWebGame(key: string): string {
  const canvas = new Canvas()
  // Asking for own keys sends inherited names such as "constructor" to the default scene too.
  const { colours, draw } = Object.hasOwn(scenes, key) ? scenes[key] : scenes.catch
  return canvas.finish(
    330,
    250,
    rect(0, 0, 330, 250, 0, canvas.fade(colours, 'slant')) +
      circle(165, 140, 118, tint(colours[0], 0.5), 'opacity=".35"') +
      path('M0 214Q82 188 165 214T330 206V250H0Z', shade(colours[0], 0.15), 'opacity=".4"') +
      draw(canvas),
  )
}
