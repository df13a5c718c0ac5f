import type { Call } from '../handler'
import { refuse } from '../world/refusal'

/**
 * The pictures that came with a form, as a list or as one text: only what this person has sent before, and no more than the form takes,
 * or larger ones.
 */
export function sentPictures(
  { world, me }: Pick<Call, 'world' | 'me'>,
  sent: readonly string[],
  most: number,
  points = Infinity,
): string[] {
  const urls = sent.filter(Boolean)
  if (urls.length > most) refuse(`最多上传${most}张图片`)
  if (!urls.every((url) => world.uploads.get(url)?.by === me())) refuse('图片已失效，请重新上传')
  if (urls.some((url) => world.uploads.get(url)!.points > points)) refuse('图片尺寸过大，请缩小后再上传')
  return urls
}
