/**
 * Draws a line chart of values on a canvas, with a grid, labels below and, for a touched point, a
 * dot and its tip. `placeOf` turns the x of a touch into the place of a point, which goes back
 * into `paintChart` as `touched`; both take their distances from `stepOf`, so a touch and the
 * drawing agree as long as they get the same width and number of labels. A touch beyond the ends
 * counts for the first or last point.
 */
export interface ChartPoint {
  value: number
  /** What a touch tells. */
  tip: string
}

interface Chart {
  width: number
  height: number
  points: readonly ChartPoint[]
  labels: readonly string[]
  touched: number
}

const LINE = '#446DFD'
const GRID = 4
const margin = { top: 15, right: 15, bottom: 20, left: 15 }
const FONT = '9px sans-serif'
const TIP_FONT = '11px sans-serif'

/**
 * There is one gap fewer than there are places, and the lower bound of 1 keeps a single place from
 * dividing by zero. A width of 330 with 7 places gives (330 - 30) / 6 = 50.
 */
const stepOf = (width: number, places: number) => (width - margin.left - margin.right) / Math.max(1, places - 1)

/** The point that is nearest to a touch. */
export const placeOf = (x: number, width: number, places: number, points: number): number =>
  Math.max(0, Math.min(points - 1, Math.round((x - margin.left) / stepOf(width, places))))

export function paintChart(canvas: HTMLCanvasElement, { width, height, points, labels, touched }: Chart): void {
  const density = globalThis.devicePixelRatio || 1
  // Setting the size also clears the canvas and resets its transform, so the scale below doesn't
  // add up from one painting to the next.
  Object.assign(canvas, { width: width * density, height: height * density })
  Object.assign(canvas.style, { width: `${width}px`, height: `${height}px` })
  const pen = canvas.getContext('2d')
  if (!pen) return
  pen.scale(density, density)
  pen.fillStyle = '#FFFFFF'
  pen.fillRect(0, 0, width, height)

  const [floor, room] = [height - margin.bottom, height - margin.top - margin.bottom]
  // At least 1, so that a chart of zeros doesn't divide by zero. The tenth on top keeps the
  // highest point below the upper line: a highest value of 200 makes the scale end at 220.
  const highest = Math.max(1, ...points.map(({ value }) => value)) * 1.1
  // The step follows the labels and not the points, so a label more than there are points leaves
  // room at the right end.
  const step = stepOf(width, labels.length)
  const spots = points.map(({ value }, place) => ({
    x: margin.left + place * step,
    y: floor - (Math.max(0, value) / highest) * room,
  }))

  pen.strokeStyle = '#E4E7EF'
  pen.setLineDash([4, 4])
  for (let line = 0; line <= GRID; line++) {
    const y = floor - (room / GRID) * line
    pen.beginPath()
    pen.moveTo(margin.left, y)
    pen.lineTo(width - margin.right, y)
    pen.stroke()
  }
  pen.setLineDash([])
  pen.font = FONT
  pen.fillStyle = '#666666'
  pen.textAlign = 'center'
  labels.forEach((label, place) => pen.fillText(label, margin.left + place * step, height - 5))
  if (!spots.length) return

  /** Between two points the curve leaves the one and reaches the other level. */
  const trace = () => {
    pen.beginPath()
    pen.moveTo(spots[0].x, spots[0].y)
    for (let place = 1; place < spots.length; place++) {
      const [from, to] = [spots[place - 1], spots[place]]
      const middle = (from.x + to.x) / 2
      pen.bezierCurveTo(middle, from.y, middle, to.y, to.x, to.y)
    }
  }
  const area = pen.createLinearGradient(0, margin.top, 0, floor)
  area.addColorStop(0, `${LINE}59`)
  area.addColorStop(1, `${LINE}0D`)
  trace()
  // These two sides close the shape for the fill. The curve is traced anew afterwards, or the
  // stroke would run along them too.
  pen.lineTo(spots[spots.length - 1].x, floor)
  pen.lineTo(spots[0].x, floor)
  pen.fillStyle = area
  pen.fill()
  trace()
  pen.strokeStyle = LINE
  pen.lineWidth = 2
  pen.stroke()

  // A place without a point, such as -1, paints no dot and no tip.
  const spot = spots[touched]
  if (!spot) return
  pen.fillStyle = LINE
  pen.beginPath()
  pen.arc(spot.x, spot.y, 3, 0, 2 * Math.PI)
  pen.fill()
  pen.font = TIP_FONT
  pen.textAlign = 'left'
  const { tip } = points[touched]
  const wide = pen.measureText(tip).width + 14
  // Centred on its point, but kept 2 pixels inside either edge: with a width of 330, a tip of 100
  // at x 315 starts at 228 and not at 265.
  const left = Math.max(2, Math.min(width - wide - 2, spot.x - wide / 2))
  // The box is 22 high and stands 8 pixels above its point; a point too near the top has it below.
  const top = spot.y > 34 ? spot.y - 30 : spot.y + 10
  pen.fillStyle = 'rgb(0 0 0 / 70%)'
  pen.beginPath()
  pen.roundRect(left, top, wide, 22, 4)
  pen.fill()
  pen.fillStyle = '#FFFFFF'
  pen.fillText(tip, left + 7, top + 15)
}
