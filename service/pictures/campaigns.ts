/*
 * Draws the head of a campaign's page as SVG text. drawCampaign looks the name up in heads and
 * hands a fresh canvas to the function it finds; an unknown name gets the check-in picture, so the
 * page is not left without one.
 */
import { character } from './figure/figure'
import { Canvas, HEAVY, circle, group, heart, line, path, rect, sparkle, star, text } from './svg'

/** Friends around a calendar with a tick on every day. */
function checkIn(canvas: Canvas): string {
  const days = Array.from({ length: 12 }, (_, index) => {
    // Four days to a row, 74 apart, with rows 56 apart: index 5 stands at 338, 318.
    const [x, y] = [264 + (index % 4) * 74, 262 + Math.floor(index / 4) * 56]
    const isLast = index === 11
    return (
      rect(x - 27, y - 21, 54, 42, 10, isLast ? '#ffe3d3' : canvas.fade(['#ff8a5c', '#ff5a4d'])) +
      (isLast ? star(x, y, 11, '#ff8a3c') : line(`M${x - 11} ${y}L${x - 3} ${y + 9}L${x + 12} ${y - 9}`, '#fff', 6))
    )
  })
  return canvas.finish(
    750,
    480,
    // Its foot lets the page's own colour through: no seam lies under it.
    rect(0, 0, 750, 480, 0, canvas.fade(['#ff4a45', '#ff7a55', '#ff8a5c00'])) +
      circle(375, 270, 206, '#fff', 'opacity=".12"') +
      circle(375, 270, 160, '#fff', 'opacity=".14"') +
      text(375, 92, 62, '#fff', '每日签到', `${HEAVY} letter-spacing="6"`) +
      text(375, 140, 28, '#ffe9c9', '连续签到，奖励天天涨', 'text-anchor="middle" font-weight="600"') +
      rect(214, 178, 322, 262, 26, '#fff') +
      path('M214 222V204Q214 178 240 178H510Q536 178 536 204V222Z', '#ffd25a') +
      line('M282 164V192M468 164V192', '#b4530a', 12) +
      days.join('') +
      group('translate(122 404) scale(.78)', character(canvas, 'check-in left').drawing) +
      group('translate(632 404) scale(.78)', character(canvas, 'check-in right').drawing) +
      sparkle(76, 150, 20, '#fff3b8') +
      sparkle(684, 128, 24, '#fff3b8') +
      heart(588, 186, 14, '#ffd6dc'),
  )
}

/**
 * Looked up by own keys alone, so a name such as "constructor" isn't taken for a head just because
 * every plain object inherits it.
 */
const heads: Record<string, (canvas: Canvas) => string> = { 'check-in': checkIn }

/** What stands at the top of a campaign's page. */
export const drawCampaign = (name: string): string => (Object.hasOwn(heads, name) ? heads[name] : checkIn)(new Canvas())
