/*
 * Turns an icon name into a 96 × 96 SVG string. The name is split into a plain icon, an optional
 * ground and an optional state; the plain part selects path data, and the other two decide stroke
 * colour, filling and what lies behind. Leading asterisks in the path data are marks for drawIcon,
 * which reads them to choose a fill and strips them before output. Without a ground the icon
 * covers the whole field, and with one it is shrunk onto a round button or a coloured tile.
 */
import { Canvas, circle, group, rect } from './svg'

/** Strokes on a field of 96 × 96. When the icon is active, a closed shape that starts with "*" is filled softly, with "**" wholly. */
const ICONS = new Map<string, string[]>(
  Object.entries({
    wechat: [
      '*M38 18Q66 18 66 42T38 66L22 74L25 62Q12 56 12 42T38 18Z',
      '*M66 44Q86 48 84 64Q83 72 76 76L78 84L66 80Q50 80 46 66M28 36H28.1M48 36H48.1',
    ],
    alipay: ['M22 30H74M48 14V46M28 46H68Q58 72 22 82M36 56Q50 74 76 82'],
    menu: ['M22 30H74M22 48H74M22 66H74'],
    top: ['M24 16H72M48 82V34M28 52L48 32L68 52'],
    close: ['M28 28L68 68M68 28L28 68'],
    phone: ['*M24 14H40L46 34L36 42Q42 54 54 60L62 50L82 56V72Q82 82 72 82Q18 78 14 24Q14 14 24 14Z'],
    home: ['*M16 44L48 17L80 44V74Q80 80 74 80H22Q16 80 16 74Z', 'M39 80V60Q39 55 44 55H52Q57 55 57 60V80'],
    draw: [
      'M22 50V40Q22 14 48 14T74 40V50',
      '*M16 50H80L76 82H20Z',
      'M48 58A8 8 0 1 1 48 74A8 8 0 1 1 48 58ZM36 38H36.1M50 32H50.1M60 40H60.1',
    ],
    bag: ['*M20 32H76L81 76Q81 82 75 82H21Q15 82 15 76Z', 'M34 42V28Q34 14 48 14T62 28V42'],
    mall: [
      '*M20 46V76Q20 82 26 82H70Q76 82 76 76V46',
      'M20 16H76L84 36Q84 47 73.5 47T60 36Q60 47 48 47T36 36Q36 47 24 47T12 36Z',
      'M38 82V64H58V82',
    ],
    mine: ['*M48 14A17 17 0 1 1 48 48A17 17 0 1 1 48 14Z', '*M16 82Q16 58 48 58T80 82Z'],
    message: [
      '*M22 18H74Q82 18 82 26V60Q82 68 74 68H52L34 82V68H22Q14 68 14 60V26Q14 18 22 18Z',
      'M32 43H32.1M48 43H48.1M64 43H64.1',
    ],
    edit: ['*M18 78L22 60L62 20Q68 14 74 20L76 22Q82 28 76 34L36 74Z', 'M56 26L70 40'],
    copy: [
      '*M38 34H76Q82 34 82 40V76Q82 82 76 82H38Q32 82 32 76V40Q32 34 38 34Z',
      'M20 64Q14 64 14 58V20Q14 14 20 14H58Q64 14 64 20',
    ],
    search: ['*M42 16A26 26 0 1 1 42 68A26 26 0 1 1 42 16Z', 'M61 61L80 80'],
    service: [
      'M18 54V46Q18 16 48 16T78 46V54',
      '*M14 50H26V70H20Q14 70 14 64ZM82 50H70V70H76Q82 70 82 64Z',
      'M76 70Q74 82 54 82',
    ],
    coupon: [
      '*M18 24H78Q84 24 84 30V39A9 9 0 0 0 84 57V66Q84 72 78 72H18Q12 72 12 66V57A9 9 0 0 0 12 39V30Q12 24 18 24Z',
      'M58 34V40M58 46V52M58 58V62M28 42H44M28 54H44',
    ],
    points: ['*M48 14A34 34 0 1 1 48 82A34 34 0 1 1 48 14Z', 'M34 32L48 48L62 32M48 48V68M36 50H60M36 59H60'],
    wallet: ['*M18 28H76Q82 28 82 34V74Q82 80 76 80H20Q14 80 14 74V24Q14 16 22 16H70V28', 'M82 46H64Q56 46 56 54T64 62H82'],
    card: ['*M18 22H78Q84 22 84 28V68Q84 74 78 74H18Q12 74 12 68V28Q12 22 18 22Z', 'M12 38H84M24 58H42'],
    address: ['*M48 12Q76 12 76 40Q76 60 48 84Q20 60 20 40Q20 12 48 12Z', 'M48 29A11 11 0 1 1 48 51A11 11 0 1 1 48 29Z'],
    help: ['*M48 14A34 34 0 1 1 48 82A34 34 0 1 1 48 14Z', 'M37 39Q37 28 48 28T59 38Q59 46 48 50V56M48 68H48.1'],
    flask: ['*M42 16V38L18 72Q13 82 24 82H72Q83 82 78 72L54 38V16Z', 'M36 16H60M32 60H64'],
    settings: [
      '*M40 12H56L59 23L70 29L81 26L89 40L81 48L89 56L81 70L70 67L59 73L56 84H40L37 73L26 67L15 70L7 56L15 48L7 40L15 26L26 29L37 23Z',
      'M48 36A12 12 0 1 1 48 60A12 12 0 1 1 48 36Z',
    ],
    gift: ['*M18 44H78V76Q78 82 72 82H24Q18 82 18 76Z', 'M12 30H84V44H12ZM48 30V82M48 30Q28 28 30 18T48 30Q68 28 66 18T48 30'],
    calendar: [
      '*M20 22H76Q82 22 82 28V74Q82 80 76 80H20Q14 80 14 74V28Q14 22 20 22Z',
      'M14 40H82M32 14V28M64 14V28M36 60L45 68L62 52',
    ],
    trophy: [
      '*M28 14H68V38Q68 58 48 58T28 38Z',
      'M28 22H14Q14 42 30 44M68 22H82Q82 42 66 44M48 58V72M32 82H64M36 82Q36 72 48 72T60 82',
    ],
    star: ['**M48 13L58.5 35.5L83 38.5L65 55.5L69.5 80L48 68L26.5 80L31 55.5L13 38.5L37.5 35.5Z'],
    order: ['*M24 14H72Q78 14 78 20V82L68 75L58 82L48 75L38 82L28 75L18 82V20Q18 14 24 14Z', 'M33 34H63M33 50H53'],
    cart: [
      '*M24 30H84L77 62H31Z',
      'M10 16H20L24 30M35 78A2 2 0 1 1 35 82A2 2 0 1 1 35 78ZM68 78A2 2 0 1 1 68 82A2 2 0 1 1 68 78Z',
    ],
    poster: ['*M20 18H76Q84 18 84 26V70Q84 78 76 78H20Q12 78 12 70V26Q12 18 20 18Z', 'M14 68L36 46L54 62L66 52L82 66M62 36H62.1'],
    channels: ['*M20 18H76Q84 18 84 26V60Q84 68 76 68H20Q12 68 12 60V26Q12 18 20 18Z', 'M41 32L59 43L41 54ZM34 82H62'],
    heart: ['**M48 80Q12 58 12 36Q12 18 30 18Q42 18 48 30Q54 18 66 18Q84 18 84 36Q84 58 48 80Z'],
    share: ['*M54 16L84 42L54 68V52Q28 50 12 76Q14 34 54 32Z'],
    rules: ['*M14 20Q34 16 48 26Q62 16 82 20V74Q62 70 48 80Q34 70 14 74Z', 'M48 26V80M25 36H36M25 50H36M60 36H71M60 50H71'],
    record: ['*M48 14A34 34 0 1 1 48 82A34 34 0 1 1 48 14Z', 'M48 28V50L62 58'],
    hash: ['*M48 12L80 24V46Q80 70 48 84Q16 70 16 46V24Z', 'M42 32L38 62M58 32L54 62M32 41H64M31 53H63'],
    prop: ['*M38 14H58M42 14V36L20 72Q16 82 26 82H70Q80 82 76 72L54 36V14', 'M29 60Q40 54 48 60T67 60'],
    refresh: ['M77 50A29 29 0 1 1 67 27', 'M69 12V29H51'],
    bulb: ['*M34 62Q22 50 22 38A26 26 0 0 1 74 38Q74 50 62 62Z', 'M36 72H60M41 82H55'],
    joystick: [
      '*M28 30H68Q86 30 86 54Q86 74 76 74Q68 74 62 62H34Q28 74 20 74Q10 74 10 54Q10 30 28 30Z',
      'M32 40V52M26 46H38M60 41H60.1M68 50H68.1',
    ],
    sprout: ['*M48 50Q20 54 16 24Q46 22 48 50ZM48 42Q50 16 80 16Q78 44 48 42Z', 'M48 82V42M30 82H66'],
    chart: ['*M16 54H32V80H16ZM40 34H56V80H40ZM64 18H80V80H64Z'],
    music: [
      'M36 70V26L78 16V60M36 42L78 32',
      '*M26 60A10 10 0 1 1 26 80A10 10 0 1 1 26 60ZM68 50A10 10 0 1 1 68 70A10 10 0 1 1 68 50Z',
    ],
    footprint: [
      '*M36 40Q50 40 48 58T34 78Q20 76 22 58T36 40ZM68 22Q80 24 78 38T64 54Q54 50 56 36T68 22Z',
      'M26 32H26.1M36 26H36.1M46 30H46.1M62 12H62.1M74 12H74.1',
    ],
    rider: [
      '*M14 34H44V58H14Z',
      'M24 62A10 10 0 1 1 24 82A10 10 0 1 1 24 62ZM72 62A10 10 0 1 1 72 82A10 10 0 1 1 72 62ZM34 72H54L64 40H52M64 40L72 62',
    ],
    bell: ['*M48 14Q70 16 70 44V58L80 70H16L26 58V44Q26 16 48 14Z', 'M40 81Q48 87 56 81'],
    horn: ['*M16 38H34L68 20V76L34 58H16Z', 'M38 60L44 80M82 38V58'],
    packet: [
      '*M24 12H72Q78 12 78 18V78Q78 84 72 84H24Q18 84 18 78V18Q18 12 24 12Z',
      'M18 30Q28 42 39 44M78 30Q68 42 57 44M48 36A9 9 0 1 1 48 54A9 9 0 1 1 48 36Z',
    ],
    crown: ['*M14 30L32 46L48 18L64 46L82 30L75 74H21Z', 'M36 60H60'],
    devil: [
      '*M48 28A27 27 0 1 1 48 82A27 27 0 1 1 48 28Z',
      'M26 38Q12 28 18 10Q24 24 38 30M70 38Q84 28 78 10Q72 24 58 30M34 48L43 53M62 48L53 53M36 64Q48 76 60 64',
    ],
    shield: ['*M48 12L80 24V46Q80 70 48 84Q16 70 16 46V24Z', 'M34 47L44 57L62 37'],
    camera: [
      '*M20 28H32L38 18H58L64 28H76Q84 28 84 36V72Q84 80 76 80H20Q12 80 12 72V36Q12 28 20 28Z',
      'M48 38A15 15 0 1 1 48 68A15 15 0 1 1 48 38Z',
    ],
  }),
)

/**
 * Stands in for a name that ICONS doesn't have: four squares, of which the upper left can be
 * filled, since its stroke alone bears the mark.
 */
const NEUTRAL = [
  '*M26 14H40V40H14V26Q14 14 26 14Z',
  'M56 14H70Q82 14 82 26V40H56ZM14 56H40V82H26Q14 82 14 70ZM56 56H82V70Q82 82 70 82H56Z',
]

/** The colours of "draw-round": white strokes on a glowing button. */
const BUTTON = ['#ff4544', '#ff8a2a']
/** Other apps have their own. */
const APPS: Record<string, string[]> = { wechat: ['#2bd46f', '#07c160'], alipay: ['#4aa3ff', '#1677ff'] }
/** Tiles for menus, where colours tell subjects apart: "bag-violet". */
const TILES: Record<string, string[]> = {
  gold: ['#ffc53d', '#ff9326'],
  pink: ['#ff8aa8', '#f9506e'],
  violet: ['#b69bff', '#8560f0'],
  blue: ['#7cc4ff', '#3f8ef0'],
  green: ['#6fdcae', '#25b586'],
}

/** "cart" in grey, "cart-active" filled in red, "cart-light" for dark grounds, "cart-round" as a button, "cart-blue" as a tile. */
export function drawIcon(name: string): string {
  // The first group is lazy, so a known ending goes to the later groups: 'bag-violet' splits into
  // bag and violet, 'heart-light' into heart and '-light'. The ground must come before the state.
  // In 'cart-active-round' the plain part is 'cart-active', which isn't an icon and gets the
  // neutral one.
  const [, plain = '', ground = '', variant] =
    /^(.*?)(?:-(round|gold|pink|violet|blue|green))?(-active|-light)?$/.exec(name) ?? []
  const active = variant === '-active'
  const strokes = ICONS.get(plain) ?? NEUTRAL
  const canvas = new Canvas()
  // A ground outranks the state: 'cart-round-active' keeps white strokes, as red ones would be
  // lost on the red button. Without a ground, active is red and the rest grey.
  const colour = ground || variant === '-light' ? '#ffffff' : active ? '#ff4544' : '#999999'
  const shapes = strokes.map((stroke) => {
    // A ground fills marked shapes just as active does, while '-light' by itself changes the
    // colour and leaves them hollow.
    const filled = stroke.startsWith('*') && (active || ground)
    // Checked from strongest to weakest: 'star-active' and 'star-gold-active' are filled wholly,
    // 'star-gold' at 0.3, 'star-round' and 'cart-active' at 0.18. Indexing TILES directly is
    // enough here, because the pattern lets no other words through as a ground.
    const opacity = stroke.startsWith('**') && active ? 1 : TILES[ground] ? 0.3 : 0.18
    // The marks have to go, as an asterisk isn't valid path data. A shape without a fill of its
    // own inherits none from the group around it.
    return `<path d="${stroke.replace(/^\*+/, '')}"${filled ? ` fill="${colour}" fill-opacity="${opacity}"` : ''}/>`
  })
  // Round caps turn the tiny segments in the path data, such as 'M28 36H28.1', into dots about 6
  // across; with flat caps they would all but vanish.
  const icon = `<g fill="none" stroke="${colour}" stroke-width="6" stroke-linecap="round" stroke-linejoin="round">${shapes.join('')}</g>`
  // Kept as a function so that its gradient is requested only when a button is drawn. The radius
  // of 46 plus half the stroke of 4 makes 48, which just fills the field. An icon listed in APPS
  // brings its own colours here, but not on a tile.
  const button = () => circle(48, 48, 46, canvas.fade(APPS[plain] ?? BUTTON), 'stroke="#fff" stroke-width="4"')
  // Stays undefined for 'round' and for no ground at all, which is what lets the ?? below fall
  // back to the button.
  const tile = TILES[ground] && rect(2, 2, 92, 92, 30, canvas.fade(TILES[ground], 'slant'))
  // At .54 the field of 96 shrinks to about 52, so a shift of 22 centres it across; the 21
  // downwards leaves it one unit higher. The strokes shrink too, from 6 to about 3.2.
  return canvas.finish(96, 96, ground ? (tile ?? button()) + group('translate(22 21) scale(.54)', icon) : icon)
}
