/*
 * Draws the entries, buttons and notices of the box-draw home as SVG text. drawBoxHome looks a key
 * up in PICTURES and calls the function it finds, which makes its own canvas and returns the
 * finished picture, so a picture is drawn when it is asked for and not before. The figures are
 * called up by fixed seeds. Shapes are painted in the order in which they are joined, so what
 * should lie in front has to come last.
 */
import { Dice } from '../world/dice'
import { drawTab } from './badges'
import { shade, tint } from './colour'
import { character, companion, portrait } from './figure/figure'
import { chooseLook } from './figure/look'
import { Canvas, HEAVY, circle, ellipse, group, heart, line, path, rect, sparkle, star, text } from './svg'

/** A wide entry: words on the left, its goods on the right. */
function entry(label: string, hint: string, colour: string, goods: (canvas: Canvas) => string): string {
  // The goods are drawn on this same canvas, so the paints they ask for belong to the picture that
  // is finished here.
  const canvas = new Canvas()
  return canvas.finish(
    342,
    160,
    rect(0, 0, 342, 160, 20, canvas.fade([colour, tint(colour, 0.35)], 'slant')) +
      circle(262, 96, 84, '#fff', 'opacity=".25"') +
      text(22, 62, 34, '#fff', label, 'font-weight="900"') +
      text(23, 92, 19, '#fff', hint, 'opacity=".9"') +
      rect(22, 108, 78, 32, 16, '#fff') +
      text(61, 130, 18, shade(colour, 0.15), '去看看', HEAVY) +
      goods(canvas) +
      sparkle(190, 30, 10, '#fff'),
  )
}

/**
 * Drawn around 0,0, from -38 to 38 across and -54 to 54 down, so that a caller can turn and place
 * it with one group.
 */
const card = (canvas: Canvas, seed: string, colour: string) =>
  rect(-38, -54, 76, 108, 9, canvas.fade([tint(colour, 0.55), colour, tint(colour, 0.3)], 'slant')) +
  rect(-31, -47, 62, 80, 6, '#fff') +
  group('translate(0 2) scale(.3)', portrait(canvas, seed).drawing) +
  star(0, 43, 6, '#fff')

/**
 * The middle card comes last and so covers the inner edges of the two tilted ones.
 */
const cards = () =>
  entry('拆卡机', '一包多张 闪卡不停', '#7b5cf0', (canvas) =>
    [
      group('translate(226 92) rotate(-14)', card(canvas, 'pack left', '#5fb4f5')),
      group('translate(300 92) rotate(13)', card(canvas, 'pack right', '#ff8fc0')),
      group('translate(263 84)', card(canvas, 'pack', '#ffc23d')),
    ].join(''),
  )

/**
 * The white circle has a radius 5 units larger than the coloured one and shows as a rim; like a
 * card, the badge is centred on 0,0.
 */
const badge = (canvas: Canvas, seed: string, colour: string) =>
  circle(0, 0, 37, '#fff') +
  circle(0, 0, 32, canvas.vinyl(colour)) +
  group('translate(0 3) scale(.27)', companion(canvas, chooseLook(new Dice(seed), seed)))

const goods = () =>
  entry('拆谷机', '吧唧立牌 一抽就有', '#ff7a9e', (canvas) =>
    [
      group('translate(222 108)', badge(canvas, 'guzi left', '#ffd36b')),
      group('translate(304 106)', badge(canvas, 'guzi right', '#9ad7ff')),
      group('translate(264 62)', badge(canvas, 'guzi', '#c9a5ff')),
      heart(212, 52, 11, '#fff'),
    ].join(''),
  )

/** A paper burst for what has just come in. */
function isNew(): string {
  const canvas = new Canvas()
  // Twenty-four points, 15 degrees apart, alternate between radius 48 and 41, which gives twelve
  // spikes. Point 0 lies at 98.0 50.0, point 1 at 89.6 60.6.
  const rim = Array.from({ length: 24 }, (_, i) => {
    const reach = i % 2 ? 41 : 48
    const angle = (i * Math.PI) / 12
    return `${(50 + reach * Math.cos(angle)).toFixed(1)} ${(50 + reach * Math.sin(angle)).toFixed(1)}`
  })
  return canvas.finish(
    100,
    100,
    path(`M${rim.join('L')}Z`, canvas.fade(['#ff7a3d', '#ff2f4f'], 'slant'), 'stroke="#fff" stroke-width="3"') +
      group('rotate(-10 50 50)', text(50, 46, 22, '#fff', 'NEW', HEAVY) + text(50, 70, 20, '#ffe79a', '新品', HEAVY)),
  )
}

/** Stands in for a series while its picture is on the way. */
function loading(): string {
  const canvas = new Canvas()
  // The first path is the whole outline of the box; lid and left side are laid over it, and what
  // stays visible is the right side with the question mark.
  return canvas.finish(
    300,
    300,
    rect(0, 0, 300, 300, 0, canvas.fade(['#fff3ef', '#ffe4dc'])) +
      group(
        'translate(150 156)',
        path('M0-62L66-34V38L0 70L-66 38V-34Z', '#ffd3c6') +
          path('M-66-34L0-4L66-34L0-62Z', '#ffe6de') +
          path('M0-4V70L-66 38V-34Z', '#ffc7b8') +
          text(30, 38, 44, '#fff', '?', HEAVY),
      ),
  )
}

function trailer(): string {
  const canvas = new Canvas()
  return canvas.finish(
    160,
    170,
    group('translate(80 124) scale(.43)', character(canvas, 'trailer').drawing) +
      path('M12 112H148L140 128L148 146H12L20 128Z', canvas.fade(['#ff4544', '#ff8a2a'], 'right')) +
      text(80, 137, 23, '#fff', '新品预告', HEAVY) +
      sparkle(136, 30, 13, '#ffc23d') +
      sparkle(24, 54, 10, '#ff8fc0'),
  )
}

/**
 * Size, shadow and button circle equal those of live; change them in both to keep the pair alike.
 */
function funMode(): string {
  const canvas = new Canvas()
  return canvas.finish(
    140,
    140,
    ellipse(70, 130, 44, 6, '#43205c', 'opacity=".2"') +
      circle(70, 66, 60, canvas.vinyl('#8d5bff'), 'stroke="#fff" stroke-width="6"') +
      line('M44 44Q56 28 70 44T96 44', '#ffd94a', 7) +
      text(70, 82, 27, '#fff', '欢乐', HEAVY) +
      text(70, 106, 21, '#ffe79a', '模式', HEAVY) +
      star(104, 26, 9, '#ffd94a'),
  )
}

function live(): string {
  const canvas = new Canvas()
  return canvas.finish(
    140,
    140,
    ellipse(70, 130, 44, 6, '#43205c', 'opacity=".2"') +
      circle(70, 66, 60, canvas.vinyl('#ffd36b'), 'stroke="#fff" stroke-width="6"') +
      group('translate(70 70) scale(.5)', portrait(canvas, 'live').drawing) +
      rect(28, 92, 84, 32, 16, canvas.fade(['#ff4544', '#ff7a3d'], 'right'), 'stroke="#fff" stroke-width="3"') +
      circle(45, 108, 5, '#fff') +
      text(78, 115, 19, '#fff', '直播', HEAVY),
  )
}

/** What pops up over the home: the series of the day on its stage. */
function advert(): string {
  const canvas = new Canvas()
  // Each ring is a filled disc of faint white; where they overlap the layers add up, so the middle
  // looks brightest.
  const ring = (radius: number) => circle(300, 330, radius, '#fff', 'opacity=".14"')
  // Written in the line of text and used in the seeds of the figures, so a new name goes into
  // both.
  const hero = '星际猫局'
  // The side figures at scale 0.8 come first and the one at 1.3 last, so it stands in front of
  // them.
  return canvas.finish(
    600,
    760,
    rect(0, 0, 600, 760, 40, canvas.fade(['#5b3df0', '#a25bff', '#ff9ac2'])) +
      ring(300) +
      ring(230) +
      ring(160) +
      sparkle(84, 220, 24, '#fff') +
      sparkle(520, 190, 18, '#fff') +
      star(508, 430, 16, '#ffe07a') +
      heart(84, 440, 15, '#ffe07a') +
      text(300, 92, 60, '#fff', '今天抽什么？', HEAVY) +
      text(300, 142, 28, '#ffe9a8', `${hero} 失重假日 正在开箱`, 'text-anchor="middle"') +
      ellipse(300, 560, 230, 40, '#ffffff', 'opacity=".35"') +
      group('translate(140 556) scale(.8)', character(canvas, `${hero} 2 left`).drawing) +
      group('translate(462 556) scale(.8)', character(canvas, `${hero} 2 right`).drawing) +
      group('translate(300 572) scale(1.3)', character(canvas, `${hero} 2`).drawing) +
      rect(120, 640, 360, 84, 42, canvas.fade(['#fff3b8', '#ffc23d'])) +
      text(300, 694, 36, '#8a3b05', '马上去看看', HEAVY),
  )
}

/** Somebody who can't wait for a series. */
function awaited(): string {
  const canvas = new Canvas()
  return canvas.finish(
    200,
    160,
    circle(92, 86, 70, canvas.fade(['#ffe0d3', '#fff3ec'])) +
      group('translate(88 96) scale(.56)', portrait(canvas, 'awaited').drawing) +
      circle(158, 112, 31, canvas.vinyl('#ffb52e'), 'stroke="#fff" stroke-width="6"') +
      line('M158 95V113L170 121', '#fff', 7) +
      sparkle(164, 38, 13, '#ffc23d') +
      sparkle(22, 34, 9, '#ff8fc0'),
  )
}

function soon(): string {
  const canvas = new Canvas()
  // The bubble's body ends at y = 34 and the last 10 units are its tail, so the words are centred
  // by 34 and not by 44.
  return canvas.finish(
    112,
    44,
    path(
      'M10 0H102Q112 0 112 10V24Q112 34 102 34H26L12 44V34H10Q0 34 0 24V10Q0 0 10 0Z',
      canvas.fade(['#d71d1c', '#bf4501'], 'right'),
    ) + text(56, 25, 21, '#fff', '即将开售', HEAVY),
  )
}

/** The ground of a button that hands out a coupon. */
function ticket(): string {
  const canvas = new Canvas()
  // The arcs of radius 11 bite a half circle out of each side, from 29 to 51 and so around the
  // middle of the height, 40.
  return canvas.finish(
    160,
    80,
    path(
      'M14 0H146Q160 0 160 14V29A11 11 0 0 0 160 51V66Q160 80 146 80H14Q0 80 0 66V51A11 11 0 0 0 0 29V14Q0 0 14 0Z',
      canvas.fade(['#d71d1c', '#bf4501'], 'slant'),
    ) +
      circle(136, 4, 30, '#fff', 'opacity=".14"') +
      line('M22 12V68M138 12V68', '#ffffff', 2, 'stroke-dasharray="1 7" opacity=".7"'),
  )
}

/**
 * The keys are what callers ask by, odd spellings included. A Map holds just these, so a key such
 * as "constructor" finds nothing and gets the loading picture instead of an inherited function.
 */
const PICTURES = new Map([
  ['advert', advert],
  ['live', live],
  ['cards', cards],
  ['guzi', goods],
  ['new', isNew],
  ['load', loading],
  ['new-trailer', trailer],
  ['fun-mode', funMode],
  ['awaited', awaited],
  ['soon', soon],
  ['ticket', ticket],
  ['wuxianIcon', () => drawTab('无限赏')],
  ['wuxianSlecIocn', () => drawTab('无限赏-active')],
])

/** What the box-draw home shows around its series. */
export const drawBoxHome = (key: string): string => (PICTURES.get(key) ?? loading)()
