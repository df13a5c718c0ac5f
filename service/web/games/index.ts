import catching from './catch.js?raw'
import kit from './kit.js?raw'
import look from './look.css?raw'
import merging from './merge.js?raw'
import pairing from './pairs.js?raw'
import peeking from './peek.js?raw'

interface WebGame {
  id: number
  /** Its page and its picture are called so. */
  key: string
  name: string
  hint: string
  colours: [from: string, to: string]
  script: string
}

/** Small games on a web site of their own, as far as the app leads there. */
export const webGames: WebGame[] = [
  {
    id: 1,
    key: 'catch',
    name: '接住好运',
    hint: '左右滑动，接住掉下来的奖励，小心铁锁',
    colours: ['#ff7a5c', '#ffc06a'],
    script: catching,
  },
  {
    id: 2,
    key: 'merge',
    name: '合成大娃',
    hint: '上下左右滑动，两个一样的碰到一起就会长大',
    colours: ['#8a6bff', '#f59ad0'],
    script: merging,
  },
  {
    id: 3,
    key: 'pairs',
    name: '翻翻配对',
    hint: '翻开两张牌，一分钟内找出所有的一对',
    colours: ['#2f9bf0', '#7ee0d8'],
    script: pairing,
  },
  {
    id: 4,
    key: 'peek',
    name: '谁在探头',
    hint: '谁探头就点谁，点到铁锁要扣分',
    colours: ['#26a884', '#b6dd6a'],
    script: peeking,
  },
]

/** The page of a game, which stands alone: it asks the shop for nothing but pictures. */
export function gamePage(page: string): Response {
  const game = webGames.find(({ key }) => page === `${key}.html`)
  if (!game) return new Response('Not found', { status: 404 })
  const { key, name, hint, colours, script } = game
  const html = `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width,user-scalable=no">
<title>${name}</title>
<style>:root{--from:${colours[0]};--to:${colours[1]}}${look}</style>
<header><p>得分 <b id="points">0</b></p><p id="clock">时间 <b id="time">0</b></p></header>
<main id="stage"></main>
<section id="cover"><img src="/img/figure/game-${key}.png?bg=none" alt=""><h1>${name}</h1><p id="result">${hint}</p><button id="play">开始</button></section>
<script>${kit}</script><script>${script}</script>`
  return new Response(html, { headers: { 'Content-Type': 'text/html; charset=utf-8' } })
}
