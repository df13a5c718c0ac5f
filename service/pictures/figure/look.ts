import { Dice } from '../../world/dice'
import { heroes, heroIn, type Hero } from '../../world/goods/heroes'
import { tint } from '../colour'
import { cast } from './cast'
import type { Hat } from './hats'
import type { HeadShape } from './heads'

/** By what somebody is known again. */
interface Features {
  kind: 'child' | 'hooded' | 'animal'
  species: Species
  /** Face and hands of a child, the fur of an animal. */
  skin: string
  /** Inside the ears, on the nose, in the markings. */
  trim: string
  hood?: string
  hair: string
  /** What hangs behind the head, and the fringe: places in the lists of `hair`. */
  hairstyle?: readonly [back: number, fringe: number]
  eye: string
  /** Their shape: a place in the list of `face`. */
  eyes?: number
  head?: HeadShape
  /** What they never take off. */
  wears?: Hat
}

export interface Person extends Features {
  /** Of the clothes, and behind them: main, second, accent, backdrop. */
  colours: readonly [string, string, string, string]
}

/** What a figure is made of, chosen once and read by all its parts. */
export interface Look extends Features {
  /** The clothes: the large surface, the trimmings, the one loud spot. */
  main: string
  second: string
  accent: string
  backdrop: string
}

export const SPECIES = [
  'cat',
  'bunny',
  'lop',
  'bear',
  'panda',
  'mouse',
  'dog',
  'fox',
  'sheep',
  'dragon',
  'unicorn',
  'frog',
  'deer',
  'axolotl',
  'imp',
  'alien',
  'koala',
  'penguin',
  'tiger',
  'pig',
  'cow',
  'shark',
  'owl',
  'robot',
  'pixel',
  'dumpling',
  'ghost',
  'goldfish',
  'clockwork',
] as const
export type Species = (typeof SPECIES)[number]

/** main, second, accent, backdrop */
const PALETTES = [
  ['#ff8fab', '#fff1e6', '#ff4d6d', '#ffd9e2'],
  ['#7ec8f5', '#ffffff', '#ffcf40', '#cfeafc'],
  ['#b79cf2', '#fff3c9', '#ff8ac2', '#e3d9fb'],
  ['#ffb84d', '#fff6df', '#f2553d', '#ffe6bf'],
  ['#6fcfa8', '#fdf7e3', '#ff8c6b', '#cdf0e0'],
  ['#f2604c', '#ffe9d0', '#2f4b7c', '#ffd2c2'],
  ['#3f5fa8', '#f7efe0', '#ffb627', '#c9d6f2'],
  ['#ffd94a', '#ffffff', '#3aa6dd', '#fff0b8'],
  ['#f7a7d8', '#d8f3ff', '#7a6cf0', '#fbdcf0'],
  ['#4a4458', '#f5d0e6', '#ff5d8f', '#d6d0e2'],
  ['#8fd14f', '#fffbe0', '#ff7043', '#ddf2c4'],
  ['#ff7f50', '#fff0dc', '#2a9d8f', '#ffdccb'],
  ['#2fb5b0', '#fff4e0', '#ff5d73', '#c3ecea'],
  ['#c98a5b', '#fff2dc', '#d9483b', '#f0dcc8'],
  ['#e8e4f5', '#9fb4ff', '#ff9ecb', '#dfe4fb'],
  ['#d63b5c', '#fbe3b5', '#3d2b56', '#f7cfd4'],
] as const

const SKINS = ['#ffe3d1', '#ffdcc4', '#ffd2b5', '#ffe9dd', '#f3bd94', '#d39a72', '#b57a55']
const HAIRS = [
  '#3b2a35',
  '#5b3a2e',
  '#8a5334',
  '#d9893f',
  '#f5cf7a',
  '#f2e6d8',
  '#ff9fbb',
  '#9fd0f5',
  '#b9a2ef',
  '#7fd1b9',
  '#e8574a',
  '#4a5590',
]
const EYES = ['#8a4b2c', '#2f7fc2', '#3a9a6e', '#8d4fc0', '#d8456b', '#c98a1c', '#3f4a6b']

const FURS: Record<Species, string[]> = {
  cat: ['#fff4e6', '#f5b26b', '#6a6478', '#cfc7d6', '#ffd0da'],
  bunny: ['#fff6f2', '#ffc4d4', '#d9c2a8', '#c9d9f7'],
  lop: ['#e9cfae', '#fff6f2', '#b9a0d9', '#a58a7c'],
  bear: ['#b97a4b', '#e3b27f', '#fff1df', '#f7a6bb', '#7f9fd6'],
  panda: ['#ffffff'],
  mouse: ['#c3c0cc', '#fbe3d4', '#f4c1cf'],
  dog: ['#f0b672', '#fff3e2', '#9a6b4f'],
  fox: ['#f58a3c', '#f7b7a3', '#9fb6d9'],
  sheep: ['#ffe6d6', '#5b4a52', '#ffd6de'],
  dragon: ['#6fc98c', '#f27a6a', '#7fb5f0', '#b58cf0'],
  unicorn: ['#ffffff', '#fbe0f2', '#dfe6ff'],
  frog: ['#8ed060', '#6cc9a4', '#f7c04f'],
  deer: ['#d69a61', '#f2cfa6'],
  axolotl: ['#ffc2d1', '#fff0f2', '#c6b4f5'],
  imp: ['#e2556a', '#8b6fd6', '#4d4866', '#ff9a76'],
  alien: ['#9be07a', '#8fd6e8', '#d3a5f2'],
  koala: ['#a9b2c3', '#c8bcd4'],
  penguin: ['#46557f', '#5d90c9', '#6b5b7d'],
  tiger: ['#ffb34a', '#fff5e8', '#9ad0f2'],
  pig: ['#ffb9c6', '#ffd6cf'],
  cow: ['#ffffff', '#fff0e0'],
  shark: ['#7fa6c9', '#8f9bd9', '#f2a3b8'],
  owl: ['#a5764b', '#8d86b8'],
  robot: ['#9db9cf'],
  pixel: ['#9a6cf2', '#ff8a5c'],
  dumpling: ['#ffd3de', '#fffaf2'],
  ghost: ['#fff3d9', '#e6e0fb'],
  goldfish: ['#ff6540', '#ffb627'],
  clockwork: ['#dba640'],
}

/** Somebody who isn't one of the shop's characters, such as the picture of a user. */
function anybody(dice: Dice): Look {
  const kind = dice.pick(['child', 'child', 'hooded', 'animal', 'animal'] as const)
  const species = dice.pick(SPECIES)
  const [main, second, accent, backdrop] = dice.pick(PALETTES)
  return {
    kind,
    species,
    skin: dice.pick(kind === 'animal' ? FURS[species] : SKINS),
    trim: tint(accent, 0.45),
    hair: dice.pick(HAIRS),
    eye: dice.pick(EYES),
    main,
    second,
    accent,
    backdrop,
  }
}

/** What is cast in one material from head to foot, or comes in colours that nothing else has. */
const EDITIONS: Record<string, Partial<Look>> = {
  gold: {
    skin: '#f5c654',
    trim: '#ffe9a8',
    hood: '#f5c654',
    hair: '#e0a53a',
    main: '#f2bd4b',
    second: '#ffe9a8',
    accent: '#d9962b',
    backdrop: '#f0cfd0',
  },
  special: { main: '#b06bf2', second: '#ffe9a8', accent: '#ffc93c', backdrop: '#dcc6fa' },
}

/** A character of the shop in today's clothes. */
function dressed({ colours, ...features }: Person, dice: Dice): Look {
  const [main, second, accent, backdrop] = colours
  const clothes = dice.pick([
    { main, second, accent },
    { main, second, accent },
    { main: accent, second, accent: main },
  ])
  return { ...features, ...clothes, backdrop: dice.pick([backdrop, backdrop, tint(accent, 0.62)]) }
}

/** Whoever is named in the seed. Without a name neighbours in a row, "friend1" and "friend2", are different characters. */
function heroOf(seed: string): Hero {
  const [, row = '', place = ''] = /^(.*?)(\d{0,9})$/s.exec(seed) ?? []
  return heroIn(seed) ?? heroes[(new Dice(row).between(0, heroes.length - 1) + Number(place)) % heroes.length]!
}

export function chooseLook(dice: Dice, seed: string): Look {
  if (seed.startsWith('avatar')) return anybody(dice)
  const look = dressed(cast[heroOf(seed)], dice)
  const edition = Object.keys(EDITIONS).find((name) => seed.includes(name))
  return edition ? { ...look, ...EDITIONS[edition] } : look
}
