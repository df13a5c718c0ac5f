type Rgb = [red: number, green: number, blue: number]

/** What words need against the page's grey, with something left for tinted panels. */
const CONTRAST = 4.7
const PAGE: Rgb = [247, 247, 247]
const STEP = 0.97

const read = (colour: string): Rgb | undefined => {
  const parts = /^#([\da-f]{2})([\da-f]{2})([\da-f]{2})$/i.exec(colour.trim())?.slice(1)
  return parts?.map((part) => parseInt(part, 16)) as Rgb | undefined
}
const write = (colour: Rgb): string => `#${colour.map((part) => Math.round(part).toString(16).padStart(2, '0')).join('')}`

const light = (part: number): number => (part <= 10 ? part / 3294.6 : ((part / 255 + 0.055) / 1.055) ** 2.4)
const luminance = ([red, green, blue]: Rgb): number => 0.2126 * light(red) + 0.7152 * light(green) + 0.0722 * light(blue)
const contrast = (dark: Rgb): number => (luminance(PAGE) + 0.05) / (luminance(dark) + 0.05)

/** The same colour, as much deeper as it takes to be read on white, or with white words on it. It stays as bright as it can. */
export function readable(colour: string, second = colour): string {
  const [one, other] = [read(colour), read(second)]
  if (!one || !other) return colour
  let mixed = one.map((part, index) => (part + other[index]) / 2) as Rgb
  while (contrast(mixed) < CONTRAST) {
    const grey = Math.min(...mixed)
    // First the white in it goes, then its light.
    mixed = mixed.map((part) => (grey > 1 ? part - grey * (1 - STEP) * 4 : part * STEP)) as Rgb
  }
  return write(mixed)
}

/** What is left of a colour in words that stand on it. */
const SHADE = 0.3

/** Words for a ground of this colour: white where they can be read, or else a dark shade of it. */
export function wordsOn(colour: string): string {
  const ground = read(colour)
  return ground && contrast(ground) < CONTRAST ? write(ground.map((part) => part * SHADE) as Rgb) : '#ffffff'
}
