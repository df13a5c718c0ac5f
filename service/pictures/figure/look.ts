import type { Dice } from '../../world/dice'

/** What a figure is made of, chosen once and read by all its parts. */
export interface Look {
  kind: 'child' | 'hooded' | 'animal'
  species: Species
  /** Face and hands of a child, the fur of an animal. */
  skin: string
  hair: string
  eye: string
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
}

/** The rare "hidden" editions are cast in one material from head to foot. */
const EDITIONS = [
  { skin: '#f7cf6a', hair: '#e0a53a', main: '#f2bd4b', second: '#ffe9a8', accent: '#c9822b', backdrop: '#f3dfb5' },
  { skin: '#d9e0f5', hair: '#a9b5e0', main: '#bcc8f0', second: '#f5f7ff', accent: '#8d9ad6', backdrop: '#cfd3ee' },
  { skin: '#5b4fa3', hair: '#3b3480', main: '#473c94', second: '#ff9ee0', accent: '#6fe0ff', backdrop: '#b9aee8' },
  { skin: '#ffc9dd', hair: '#ff9cc2', main: '#ffb0cf', second: '#fff0f6', accent: '#ff6fa8', backdrop: '#ffe0ec' },
]

export function chooseLook(dice: Dice): Look {
  const kind = dice.pick(['child', 'child', 'hooded', 'animal', 'animal'] as const)
  const species = dice.pick(SPECIES)
  const [main, second, accent, backdrop] = dice.pick(PALETTES)
  const look: Look = {
    kind,
    species,
    skin: dice.pick(kind === 'animal' ? FURS[species] : SKINS),
    hair: dice.pick(HAIRS),
    eye: dice.pick(EYES),
    main,
    second,
    accent,
    backdrop,
  }
  return dice.chance(0.07) ? { ...look, ...dice.pick(EDITIONS) } : look
}
