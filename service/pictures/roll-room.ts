/*
 * Draws the pictures for the prize rooms and returns them as SVG strings. drawRollRoom reads the
 * name in three steps: a numbered room, then a winner's place, then the table of fixed pictures,
 * with the cover for whatever is left. Frames and confetti are borrowed from the quiz, and the
 * present is drawn from its foot upwards so that it can be stood on any ground line.
 */
import { drawStamp } from './badges'
import { shade, tint } from './colour'
import { character, portrait } from './figure/figure'
import { confetti, winnersFrame } from './quiz'
import { Canvas, OUTLINED, circle, ellipse, group, line, path, rays, rect, sparkle, text } from './svg'

/** A present of so many units around 0,0 at its foot. */
const present = (canvas: Canvas, colour: string, ribbon: string) =>
  rect(-50, -70, 100, 70, 8, canvas.vinyl(colour)) +
  rect(-58, -92, 116, 30, 9, canvas.vinyl(tint(colour, 0.18))) +
  rect(-10, -92, 20, 92, 0, ribbon) +
  line('M0-92C-48-130-54-84 0-92C54-84 48-130 0-92', ribbon, 10)

/** Everybody waits for the box to open. */
function cover(canvas: Canvas): string {
  // The title stands at x 380, 5 past the middle, to make up for half of the letter spacing of 10
  // that follows its last character.
  const title = `${OUTLINED} letter-spacing="10" stroke="#a3121c" stroke-width="14"`
  return canvas.finish(
    750,
    460,
    rect(0, 0, 750, 460, 0, canvas.fade(['#e3242f', '#ff5a3c', '#ff9248'])) +
      path(rays(375, 420, 900, 18), '#fff', 'opacity=".1"') +
      confetti(canvas, 'roll room', 60, 750, 330) +
      text(380, 108, 86, '#ffe9a8', '福利时刻', title) +
      text(375, 158, 29, '#fff', '人到就有机会，准点开奖', `${OUTLINED} stroke="#a3121c" stroke-width="6"`) +
      ellipse(375, 448, 380, 34, '#8f1016', 'opacity=".25"') +
      group('translate(112 428) scale(.62)', character(canvas, 'roll 1').drawing) +
      group('translate(638 428) scale(.62)', character(canvas, 'roll 4').drawing) +
      group('translate(242 432) scale(.66)', character(canvas, 'roll 2').drawing) +
      group('translate(518 432) scale(.66)', character(canvas, 'roll 3').drawing) +
      circle(378, 330, 110, canvas.glow(['#fff6c9cc', '#fff6c900'])) +
      group('translate(380 432) scale(1.16)', present(canvas, '#ffb52e', '#e3242f')),
  )
}

function rules(canvas: Canvas): string {
  // The pale wave repeats the background's corner radius of 20 at its lower corners; with square
  // ones it would stick out past the rounded card.
  return canvas.finish(
    702,
    168,
    rect(0, 0, 702, 168, 20, canvas.fade(['#ff5a3c', '#ff9a3c', '#ffc25c'], 'right')) +
      path('M0 110Q176 60 351 110T702 110V148Q702 168 682 168H20Q0 168 0 148Z', '#fff', 'opacity=".18"') +
      text(32, 78, 44, '#fff', '福利时刻怎么玩', 'font-weight="900"') +
      text(34, 120, 25, '#fff', '进房间 · 点参与 · 等开奖', 'font-weight="600"') +
      group('translate(470 158) scale(.82)', present(canvas, '#e3242f', '#ffe27a')) +
      group('translate(606 112) scale(.66)', portrait(canvas, 'roll 2').drawing) +
      sparkle(404, 44, 14, '#fff') +
      sparkle(532, 40, 10, '#fff'),
  )
}

const notice = (canvas: Canvas) =>
  canvas.finish(
    64,
    64,
    path('M10 24H22L44 10V54L22 40H10Z', canvas.fade(['#ff7a4d', '#e3242f'])) +
      path('M16 40H26L30 54H20Z', '#b5161f') +
      line('M51 22Q57 32 51 42', '#ff7a4d', 5),
  )

const colours = ['#ff6a5c', '#8f6bff', '#2fb3a0', '#ff9a2e', '#3f9bf5']

/** What a room looks like from outside. */
function room(canvas: Canvas, number: number): string {
  // There are five colours, so rooms 5 to 9 take the first one. The number still goes into the
  // character's seed, which keeps "room-7" apart from "room-0".
  const colour = colours[number] ?? colours[0]
  return canvas.finish(
    240,
    240,
    rect(0, 0, 240, 240, 20, canvas.fade([tint(colour, 0.45), colour], 'slant')) +
      path(rays(120, 236, 900, 18), '#fff', 'opacity=".16"') +
      ellipse(120, 214, 92, 12, shade(colour, 0.35), 'opacity=".35"') +
      group('translate(92 212) scale(.68)', character(canvas, `roll room ${number}`).drawing) +
      group('translate(176 214) scale(.62)', present(canvas, tint(colour, 0.7), '#ffd25a')) +
      sparkle(202, 54, 13, '#fff') +
      sparkle(34, 62, 9, '#fff'),
  )
}

/**
 * The places are strings because winnersFrame uses them both as a key for the metal and as the
 * text on the ribbon.
 */
const places: Record<string, string> = { 'num-one': '1', 'num-two': '2', 'num-three': '3' }
const pictures: Record<string, (canvas: Canvas) => string> = {
  'notice-icon': notice,
  'roll-rules': rules,
  'cover-pic': cover,
  'has-end': () => drawStamp('已结束'),
}

/** The rooms where prizes are given away: "room-3" from outside, "num-one" for the face of its first winner. */
export function drawRollRoom(name: string): string {
  const canvas = new Canvas()
  const number = /^room-(\d)$/.exec(name)?.[1]
  // The test is on the matched string, where "0" counts as true. Converting first would make room
  // 0 false and send it to the cover.
  if (number) return room(canvas, Number(number))
  if (Object.hasOwn(places, name)) return winnersFrame(canvas, places[name])
  // The stamp entry ignores the canvas it is handed and returns what drawStamp gives; the other
  // entries finish this one.
  return (Object.hasOwn(pictures, name) ? pictures[name] : cover)(canvas)
}
