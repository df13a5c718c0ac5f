import { drawFigure } from './figure/figure'

export function drawPicture(path: string): string {
  return drawFigure(path.replace(/^.*\//, ''), false)
}
