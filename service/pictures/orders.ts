/*
 * Draws what goes with an order: parcels, a city map, small faces for a score, and a wide band
 * with a van. A table leads from a key to a function without arguments, and drawOrder runs the one
 * it finds or else the band. Each function opens its own canvas, so pictures share no state.
 */
import { Dice } from '../world/dice'
import { plainFace } from './figure/face'
import { Canvas, circle, group, line, path, rect, sparkle } from './svg'

/**
 * Made around the origin, 68 wide and 60 high, so a scale enlarges it evenly about its middle: 2.9
 * gives about 197 by 174.
 */
const parcel = (canvas: Canvas, colour: string, tape: string) =>
  rect(-34, -30, 68, 60, 9, canvas.vinyl(colour)) + rect(-9, -30, 18, 60, 0, tape, 'opacity=".7"')

/** A parcel that is as good as on its way. */
function drawPaid(): string {
  const canvas = new Canvas()
  return canvas.finish(
    320,
    240,
    circle(160, 122, 96, canvas.fade(['#fff1e6', '#ffe0d3'])) +
      group('translate(160 128) scale(1.7)', parcel(canvas, '#f5b983', '#ffffff')) +
      circle(216, 172, 30, canvas.fade(['#ff6a5a', '#ff4544']), 'stroke="#fff" stroke-width="6"') +
      line('M203 172L213 182L230 163', '#ffffff', 7) +
      sparkle(66, 76, 12, '#ffcf5c') +
      sparkle(254, 58, 16, '#ffb36b') +
      sparkle(78, 180, 8, '#ff9cb4'),
  )
}

/** A delivery van on its way. */
function drawOrderBand(): string {
  const canvas = new Canvas()
  // The body ends at y 30 and the wheels, centred on 32, are joined last to cover its lower edge.
  // The face is scaled on its own, to fit the side of the van.
  const van =
    path('M-70-40H22V30H-70Q-78 30-78 22V-32Q-78-40-70-40Z', canvas.vinyl('#ffffff')) +
    path('M22-22H48Q54-22 57-17L72 4V30H22Z', canvas.vinyl('#ffd9b0')) +
    path('M32-12H46L57 6H32Z', '#7cc4f2') +
    group('translate(-28 -4) scale(.4)', plainFace(canvas)) +
    canvas.repeated(circle(0, 0, 13, '#4a3a44') + circle(0, 0, 5, '#ffffff'), [
      [-44, 32],
      [44, 32],
    ])
  // At scale .95 the wheels reach down to 66 + 45 * .95, about 109, which keeps them inside the
  // height of 120.
  return canvas.finish(
    750,
    120,
    rect(0, 0, 750, 120, 0, canvas.fade(['#ff4544', '#ff7a3d', '#f39800'], 'right')) +
      path('M0 84Q130 40 300 78T600 70T750 62V120H0Z', '#fff', 'opacity=".12"') +
      path('M330 120Q470 78 600 96T750 92V120Z', '#fff', 'opacity=".16"') +
      line('M440 104H474M420 86H462M452 66H476', '#ffffff', 4, 'opacity=".6"') +
      group('translate(564 66) scale(.95)', van) +
      group('translate(676 80) rotate(4) scale(.8)', parcel(canvas, '#f5b983', '#ffffff')) +
      group('translate(684 36) rotate(-7) scale(.5)', parcel(canvas, '#ff9cb4', '#ffffff')) +
      sparkle(400, 30, 9, '#ffe7a8') +
      sparkle(728, 24, 7, '#ffe7a8'),
  )
}

/** A parcel that smiles. */
function drawParcel(): string {
  const canvas = new Canvas()
  return canvas.finish(
    320,
    320,
    rect(0, 0, 320, 320, 0, canvas.fade(['#fff4e6', '#ffe3c8'])) +
      group('translate(160 172) scale(2.9)', parcel(canvas, '#f5b983', '#ffe9d2')) +
      group('translate(160 184) scale(.75)', plainFace(canvas)) +
      sparkle(268, 62, 16, '#ffc46b') +
      sparkle(52, 82, 11, '#ffc46b'),
  )
}

/** A city from above, for the way of a courier: blocks, two parks and a river. */
function drawCity(): string {
  const canvas = new Canvas()
  // One dice with a fixed seed serves rows and columns in turn, so the map is the same each time;
  // a change to the rows also moves the columns.
  const dice = new Dice('city')
  const streets = (from: number, to: number, width: number) => {
    const places: number[] = []
    // The loop has an end because each step is at least 70. The last street lies before `to`, and
    // how many there are depends on the throws.
    for (let place = from; place < to; place += dice.between(70, 130)) places.push(place)
    // The first street and each third one after it are twice as wide: 18, 9, 9, 18 and so on for a
    // width of 9. indexOf gives the right index because the places keep growing, so none occurs
    // twice.
    return places.map((place) => ({ place, width: places.indexOf(place) % 3 ? width : width * 2 }))
  }
  // Rows start and end 20 outside the picture, which hides the ends of the lines, and drop by 46
  // on the way so that the grid looks less stiff.
  const rows = streets(-20, 820, 9).map(({ place, width }) => line(`M-20 ${place}L980 ${place + 46}`, '#ffffff', width))
  const columns = streets(-40, 1000, 9).map(({ place, width }) => line(`M${place} -20L${place - 40} 820`, '#ffffff', width))
  // Streets cover the parks and the river covers the streets; the two short white strokes come
  // last and cross the river as bridges.
  return canvas.finish(
    960,
    800,
    rect(0, 0, 960, 800, 0, '#eceff3') +
      rect(90, 90, 190, 130, 24, '#cfe9cd') +
      rect(610, 470, 230, 170, 30, '#cfe9cd') +
      rows.join('') +
      columns.join('') +
      line('M-40 640Q240 520 420 610T980 300', '#b9dcf5', 58) +
      line('M380 540L420 690M760 380L800 520', '#ffffff', 18),
  )
}

/** How content a buyer is. */
const drawMood = (colour: string, ink: string, mouth: string) =>
  new Canvas().finish(96, 96, circle(48, 48, 40, colour) + circle(35, 41, 5, ink) + circle(61, 41, 5, ink) + line(mouth, ink, 5))

/** Grey until they are chosen. */
const moods = [
  ['score-1', '#606e78', 'M34 66Q48 52 62 66'],
  ['score-2', '#ff964a', 'M34 61H62'],
  ['score-3', '#ff4544', 'M32 56Q48 76 64 56'],
].flatMap(([name, colour, mouth]): [string, () => string][] => [
  [name, () => drawMood('#e4e4e8', '#8a8a90', mouth)],
  [`${name}-active`, () => drawMood(colour, '#ffffff', mouth)],
])

/**
 * Holds functions, not pictures, so nothing is drawn until a key is asked for. The moods add two
 * keys for each score, such as "score-3" in grey and "score-3-active" in its colour.
 */
const others = new Map([['paid', drawPaid], ['parcel', drawParcel], ['city', drawCity], ...moods])

/** What has no picture of its own is the band behind the state of an order. */
export const drawOrder = (key: string): string => (others.get(key) ?? drawOrderBand)()
