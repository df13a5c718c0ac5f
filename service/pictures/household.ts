/*
 * Draws a product picture of 400 × 400 from a seed string that names a kind of thing, a goods id,
 * a colour and perhaps a view. The seed is split by a pattern, and a Dice named after kind and
 * goods settles whatever the seed leaves open, along with the accent and the wall. The chosen
 * function in THINGS returns the shapes of the bare object, painted through the canvas it is
 * handed. drawHousehold then sets these on a wall, a floor and a shadow, enlarged if there is a
 * view.
 */
import { Dice } from '../world/dice'
import { mix, shade, tint } from './colour'
import { Canvas, HEAVY, circle, ellipse, group, heart, line, path, rect, sparkle, text } from './svg'

/** Each is drawn on a field of 400 × 400 whose floor lies at y = 330. */
type Thing = (canvas: Canvas, colour: string, accent: string) => string

/**
 * The keys are the kinds a seed can name. They are also the list an unknown kind is picked from,
 * so adding or moving an entry changes what that pick chooses among.
 */
const THINGS: Record<string, Thing> = {
  // The band comes first so that the cups cover its ends: it stops at y = 236, and the cups begin
  // at 206.
  headphones: (canvas, colour, accent) =>
    line('M104 236V190C104 66 296 66 296 190V236', canvas.fade([tint(colour, 0.2), shade(colour, 0.2)]), 26) +
    line('M122 168C140 96 260 96 278 168', tint(colour, 0.5), 7, 'opacity=".7"') +
    rect(78, 206, 62, 116, 31, canvas.vinyl(colour)) +
    rect(260, 206, 62, 116, 31, canvas.vinyl(colour)) +
    rect(128, 218, 24, 92, 12, shade(colour, 0.4)) +
    rect(248, 218, 24, 92, 12, shade(colour, 0.4)) +
    circle(96, 264, 9, accent) +
    circle(304, 264, 9, accent),
  keyboard: (canvas, colour, accent) => {
    const key = rect(0, 0, 27, 24, 6, tint(colour, 0.55))
    // Steps of 31 and 29 around a key of 27 × 24 leave gaps of 4 and 5. The flatMap turns four
    // rows of nine into one list of 36 positions, and the return type keeps each a pair and not a
    // number[].
    const rows = [0, 1, 2, 3].flatMap((row) =>
      Array.from({ length: 9 }, (_, column): [number, number] => [62 + column * 31, 196 + row * 29]),
    )
    // The accent keys are painted over the first and the last of the grid: 310 is 62 + 8 × 31 and
    // 283 is 196 + 3 × 29. They have to move with it.
    return (
      path('M52 186Q52 172 66 172H334Q348 172 348 186V322Q348 336 334 336H66Q52 336 52 322Z', canvas.vinyl(colour)) +
      canvas.repeated(key, rows) +
      rect(62, 196, 27, 24, 6, accent) +
      rect(310, 283, 27, 24, 6, accent) +
      rect(128, 312, 144, 14, 6, tint(colour, 0.55))
    )
  },
  camera: (canvas, colour, accent) =>
    rect(74, 152, 252, 170, 34, canvas.vinyl(colour)) +
    path('M142 152L158 118H242L258 152Z', shade(colour, 0.12)) +
    rect(74, 206, 252, 18, 0, accent) +
    circle(200, 238, 72, '#f6f6fa') +
    circle(200, 238, 58, canvas.glow(['#6f7ea8', '#23263a'])) +
    ellipse(180, 216, 18, 12, '#fff', 'opacity=".75" transform="rotate(-36 180 216)"') +
    rect(94, 132, 42, 20, 8, accent) +
    circle(290, 182, 13, '#fff7d6'),
  // The strap runs the whole height and the case hides its middle. The accent bar fills 52 of the
  // 78 units of the pale track beneath it, two thirds.
  watch: (canvas, colour, accent) =>
    rect(150, 70, 100, 270, 36, canvas.fade([colour, shade(colour, 0.2)], 'right')) +
    rect(124, 128, 152, 154, 44, canvas.vinyl(shade(colour, 0.15))) +
    rect(138, 142, 126, 126, 32, '#22243a') +
    text(201, 208, 40, '#fff', '10:08', 'text-anchor="middle" font-weight="700"') +
    rect(162, 224, 78, 10, 5, '#ffffff40') +
    rect(162, 224, 52, 10, 5, accent) +
    rect(276, 188, 12, 34, 6, accent),
  kettle: (canvas, colour, accent) =>
    line('M280 170C350 150 350 290 278 278', shade(colour, 0.3), 22) +
    path('M128 126H262L290 318Q292 332 276 332H114Q98 332 100 318Z', canvas.vinyl(colour)) +
    path('M128 150L84 136Q92 176 122 186Z', shade(colour, 0.12)) +
    path('M134 126Q195 92 256 126Z', accent) +
    circle(195, 100, 12, shade(accent, 0.2)) +
    rect(92, 326, 206, 16, 8, shade(colour, 0.4)) +
    line('M136 158L122 296', '#fff', 9, 'opacity=".45"'),
  lamp: (canvas, colour, accent) =>
    path('M116 226L66 338H262L212 226Z', '#fff6c8', 'opacity=".75"') +
    line('M286 324L296 196L206 118', shade(colour, 0.25), 14) +
    group('rotate(-24 166 168)', path('M110 214Q112 122 166 122T222 214Z', canvas.vinyl(colour))) +
    ellipse(176, 218, 46, 13, '#ffe88a', 'transform="rotate(-24 176 218)"') +
    circle(296, 196, 13, accent) +
    ellipse(286, 328, 66, 15, canvas.vinyl(colour)),
  fan: (canvas, colour, accent) => {
    // One blade pointing up from the hub at 200,176, which is also the centre of the four turns
    // below; moving one without the other would pull the blades off the hub.
    const blade = path('M200 176C166 130 176 82 206 80S240 136 200 176Z', tint(accent, 0.25))
    return (
      rect(188, 262, 24, 62, 8, shade(colour, 0.2)) +
      circle(200, 176, 106, '#fff', 'opacity=".6"') +
      [0, 90, 180, 270].map((turn) => `<g transform="rotate(${turn} 200 176)">${blade}</g>`).join('') +
      circle(200, 176, 106, 'none', `stroke="${colour}" stroke-width="13"`) +
      line('M200 74V278M98 176H302M128 104L272 248M272 104L128 248', tint(colour, 0.3), 3.5, 'opacity=".8"') +
      circle(200, 176, 26, canvas.vinyl(colour)) +
      ellipse(200, 328, 78, 15, canvas.vinyl(colour))
    )
  },
  bottle: (canvas, colour, accent) =>
    rect(148, 130, 104, 204, 28, canvas.fade([tint(colour, 0.35), colour, shade(colour, 0.24)], 'right')) +
    rect(158, 84, 84, 54, 14, canvas.vinyl(accent)) +
    rect(152, 128, 96, 12, 6, shade(accent, 0.25)) +
    line('M168 160V300', '#fff', 8, 'opacity=".5"') +
    heart(202, 232, 18, '#ffffffcc'),
  // The contents come after the weave and before the rim, whose bar from y = 182 to 204 hides
  // their flat lower edge at 190.
  basket: (canvas, colour, accent) =>
    line('M112 196C124 108 276 108 288 196', shade(colour, 0.2), 14) +
    path('M76 190H324L300 318Q297 334 280 334H120Q103 334 100 318Z', canvas.vinyl(colour)) +
    line('M90 226H310M96 262H304M102 298H298M140 194L150 332M200 194V332M260 194L250 332', tint(colour, 0.45), 6) +
    path('M96 190Q120 150 160 168Q190 136 222 164Q262 140 300 190Z', tint(accent, 0.25)) +
    rect(70, 182, 260, 22, 11, shade(colour, 0.1)),
  // The hem has six scallops of 48 between 56 and 344. The lighter panel repeats the middle two,
  // from 152 to 248, with the same curves, so that its edge falls on the hem.
  umbrella: (canvas, colour, accent) =>
    line('M200 190V298Q200 330 226 330T250 302', shade(accent, 0.2), 12) +
    path(
      'M56 206Q70 82 200 82T344 206Q320 182 296 206Q272 182 248 206Q224 182 200 206Q176 182 152 206Q128 182 104 206Q80 182 56 206Z',
      canvas.vinyl(colour),
    ) +
    path('M152 206Q156 116 200 82Q244 116 248 206Q224 182 200 206Q176 182 152 206Z', tint(colour, 0.28)) +
    line('M200 82V62', accent, 10),
  backpack: (canvas, colour, accent) =>
    line('M160 112C160 60 240 60 240 112', shade(colour, 0.3), 14) +
    rect(84, 216, 40, 96, 18, shade(colour, 0.16)) +
    rect(276, 216, 40, 96, 18, shade(colour, 0.16)) +
    path('M106 190Q106 98 200 98T294 190V302Q294 334 262 334H138Q106 334 106 302Z', canvas.vinyl(colour)) +
    rect(132, 226, 136, 86, 22, tint(colour, 0.18)) +
    line('M146 246H254', accent, 8) +
    line('M130 178Q200 156 270 178', shade(colour, 0.3), 6) +
    circle(200, 262, 10, accent),
  suitcase: (canvas, colour, accent) => {
    // The four places of the rib lie evenly about x = 200 and leave the middle free for the lock,
    // which spans 184 to 216.
    const rib = rect(0, 0, 10, 178, 5, tint(colour, 0.32))
    return (
      line('M164 128V66H236V128', '#9a9db0', 10) +
      rect(110, 122, 180, 198, 30, canvas.vinyl(colour)) +
      canvas.repeated(rib, [
        [136, 132],
        [166, 132],
        [224, 132],
        [254, 132],
      ]) +
      rect(184, 202, 32, 44, 9, accent) +
      rect(128, 318, 26, 20, 9, '#4a4c5e') +
      rect(246, 318, 26, 20, 9, '#4a4c5e')
    )
  },
  shoe: (canvas, colour, accent) =>
    path('M62 196Q92 216 128 180L156 158Q190 226 288 240Q344 248 344 292V306H62Z', canvas.vinyl(colour)) +
    path('M54 296H350V310Q350 334 326 334H84Q54 334 54 308Z', '#fdfdff') +
    line('M58 316H346', accent, 6) +
    line('M166 194L196 170M186 212L216 188M208 226L236 202', '#fff', 9) +
    path('M80 268Q150 276 214 244L226 256Q160 296 80 290Z', accent),
  tea: (canvas, colour, accent) =>
    rect(104, 132, 122, 200, 12, canvas.fade([tint(colour, 0.2), shade(colour, 0.14)], 'right')) +
    rect(98, 108, 134, 40, 10, shade(colour, 0.2)) +
    rect(124, 184, 82, 92, 8, '#fffaf0') +
    text(165, 246, 46, shade(colour, 0.3), '茶', 'text-anchor="middle" font-weight="800"') +
    path('M228 262H330Q328 332 279 332T228 262Z', '#ffffff') +
    ellipse(279, 262, 51, 11, mix(accent, '#a8612a', 0.55)) +
    line('M264 238Q252 222 266 208M292 238Q280 222 294 208', '#fff', 7, 'opacity=".8"'),
  snack: (canvas, colour, accent) =>
    path(
      'M112 84L128 74L144 84L160 74L176 84L192 74L208 84L224 74L240 84L256 74L272 84L288 74V322L272 334L256 322L240 334L224 322L208 334L192 322L176 334L160 322L144 334L128 322L112 334Z',
      canvas.vinyl(colour),
    ) +
    ellipse(200, 196, 74, 62, '#fff8e8') +
    text(200, 214, 50, accent, '好吃', HEAVY) +
    circle(160, 288, 17, tint(accent, 0.2)) +
    circle(204, 296, 15, tint(accent, 0.45)) +
    circle(240, 284, 18, tint(accent, 0.2)),
  blocks: (canvas, colour, accent) => {
    // A brick is 40 wide for each stud plus 8, so three studs at x = 72 end at 200, just before
    // the neighbour at 204. The studs come first and the body covers their lowest 4 units.
    const brick = (x: number, y: number, studs: number, paint: string) =>
      Array.from({ length: studs }, (_, stud) => rect(x + 12 + stud * 40, y - 12, 24, 16, 5, tint(paint, 0.2))).join('') +
      rect(x, y, studs * 40 + 8, 52, 9, canvas.vinyl(paint))
    // Listed from the floor upwards, because each higher brick must cover the studs below it. Rows
    // are 54 apart and bricks 52 high, which leaves a seam of 2.
    return (
      brick(72, 280, 3, colour) +
      brick(204, 280, 3, accent) +
      brick(116, 226, 4, '#5ab8f5') +
      brick(156, 172, 2, '#ffd34d') +
      brick(176, 118, 1, '#7ccf7a')
    )
  },
  // The order is depth: ears and body first, then the head over both, then the face, and the bow
  // last across the neck.
  bear: (canvas, colour, accent) =>
    canvas.repeated(circle(0, 0, 32, canvas.vinyl(colour)), [
      [138, 104],
      [262, 104],
    ]) +
    ellipse(200, 270, 82, 70, canvas.vinyl(colour)) +
    ellipse(200, 282, 46, 42, tint(colour, 0.5)) +
    circle(200, 158, 84, canvas.vinyl(colour)) +
    ellipse(200, 186, 34, 26, tint(colour, 0.6)) +
    canvas.repeated(circle(0, 0, 8, '#3a2c3a'), [
      [168, 152],
      [232, 152],
    ]) +
    ellipse(200, 176, 12, 8, '#3a2c3a') +
    line('M200 184Q190 200 180 192M200 184Q210 200 220 192', '#3a2c3a', 4) +
    path('M200 236L164 218V254ZM200 236L236 218V254Z', accent) +
    circle(200, 236, 9, shade(accent, 0.2)),
}

const COLOURS: Record<string, string> = {
  white: '#e9e6e0',
  black: '#4b4d5c',
  blue: '#8fb4d6',
  orange: '#ff9447',
  mint: '#9ad3bc',
  pink: '#f4a9b8',
  yellow: '#f6cf65',
}
const ACCENTS = ['#ff6b6b', '#ffb020', '#3fb9a2', '#5b8def', '#c07be0']
/**
 * Despite the name, these are the main colour for any kind of thing whose seed gives a colour not
 * listed in COLOURS.
 */
const FOODS = ['#c98a4b', '#7fae5c', '#d9655f', '#e0a63a']
const WALLS = ['#eaf1f8', '#fdf0e6', '#edf6ee', '#f4eefa', '#fff5dc']

/** "bottle-17-mint" is the bottle of goods 17 in one of its colours; a number behind it looks closer. */
export function drawHousehold(seed: string): string {
  // The seed 'bottle-17-mint-2' gives kind bottle, goods 17, colour mint and view 2. A seed that
  // doesn't fit the pattern leaves all four empty, so the kind is picked by the dice and the
  // colour comes from FOODS.
  const [, kind = '', goods = '', colour = '', view = ''] = /^([a-z]+)-(\w+)-([a-z]+)(?:-(\d+))?$/.exec(seed) ?? []
  const canvas = new Canvas()
  // Colour and view stay out of the name, so the variants of one item ask for the same dice.
  const dice = new Dice(`household ${kind} ${goods}`)
  // A plain index would also find inherited members: 'constructor' fits the pattern but is no
  // thing. With hasOwn it counts as unknown.
  const thing = THINGS[Object.hasOwn(THINGS, kind) ? kind : dice.pick(Object.keys(THINGS))]!
  // The food colour is rolled even if the seed's own colour is used, so the wall is the third of
  // these picks either way.
  const [accent, food, wall] = [dice.pick(ACCENTS), dice.pick(FOODS), dice.pick(WALLS)]
  const drawing = thing(canvas, Object.hasOwn(COLOURS, colour) ? COLOURS[colour]! : food, accent)
  // Shifting to 200,210 and back keeps that point in place while the thing grows. The factor goes
  // round in three steps: view 1 gives about 1.37, view 2 about 1.53, view 3 gives 1.2 again. View
  // '0' is a non-empty string and so enlarges too, by 1.2. Wall, floor and shadow keep their size.
  return canvas.finish(
    400,
    400,
    rect(0, 0, 400, 400, 0, canvas.fade([tint(wall, 0.6), wall])) +
      rect(0, 322, 400, 78, 0, tint(wall, 0.35)) +
      ellipse(200, 336, 150, 13, canvas.glow(['#3a344a55', '#3a344a00'])) +
      (view ? group(`translate(200 210) scale(${1.2 + (Number(view) % 3) / 6}) translate(-200 -210)`, drawing) : drawing) +
      sparkle(52, 66, 12, '#ffffff') +
      sparkle(350, 96, 9, '#ffffff'),
  )
}
