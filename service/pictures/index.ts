/*
 * Turns a path into SVG text: the first segment names a family, a table gives the function for
 * that family, and the rest of the path goes to it as the key. The query travels beside the key
 * for a function that wants options. A first segment that the table doesn't know leads to a
 * figure, so an unknown name still ends in a picture. No state is kept here between calls.
 */
import {
  drawBadge,
  drawLevel,
  drawLevelCard,
  drawLevelFoot,
  drawLevelTab,
  drawMedal,
  drawStamp,
  drawTab,
  drawTier,
} from './badges'
import { drawBoxHome } from './box-home'
import { drawCampaign } from './campaigns'
import { drawContactCode } from './contact-code'
import { drawCoupon } from './coupons'
import { drawDesk } from './desk'
import { drawFigure } from './figure/figure'
import { drawFrame } from './frames'
import { drawGoods } from './goods'
import { drawEmpty, drawHome } from './home'
import { drawHousehold } from './household'
import { drawIcon } from './icons'
import { drawInvitation } from './invitation'
import { drawMemberCard, drawSquareMemberCard } from './member-cards'
import { drawNineGrid } from './nine-grid'
import { drawNurture } from './nurture'
import { drawOrder } from './orders'
import { drawAvatar, drawBrand } from './portraits'
import { drawPrompt } from './prompts'
import { drawPurse } from './purses'
import { drawQuiz } from './quiz'
import { drawRedPackets } from './red-packets'
import { drawReward } from './rewards'
import { drawRollRoom } from './roll-room'
import { drawBanner, drawBox, drawCard, drawNotice, drawSeries } from './scenes'
import { drawTurnover } from './turnover'
import { drawVoucher } from './vouchers'
import { drawWebGame } from './web-games'

/**
 * Gets the key already decoded. The figure entry unpacks its option itself: "figure/17?bg=none"
 * hands `true` to drawFigure as its second argument.
 */
type Draw = (key: string, options: URLSearchParams) => string

/**
 * Being a Map, it finds nothing for "constructor" or "__proto__", where a plain object would give
 * back an inherited member. A function that takes just a key fits too, as TypeScript lets a
 * function ignore the arguments that follow.
 */
const FAMILIES = new Map<string, Draw>([
  ['figure', (seed, options) => drawFigure(seed, options.get('bg') === 'none')],
  ['box', drawBox],
  ['series', drawSeries],
  ['banner', drawBanner],
  ['notice', drawNotice],
  ['card', drawCard],
  ['ip', drawBrand],
  ['avatar', drawAvatar],
  ['frame', drawFrame],
  ['goods', drawGoods],
  ['household', drawHousehold],
  ['new-home', drawHome],
  ['blind-box', drawBoxHome],
  ['empty', drawEmpty],
  ['campaign', drawCampaign],
  ['coupon', drawCoupon],
  ['voucher', drawVoucher],
  ['tier', drawTier],
  ['badge', drawBadge],
  ['medal', drawMedal],
  ['member-card', drawMemberCard],
  ['member-card-square', drawSquareMemberCard],
  ['level', drawLevel],
  ['level-card', drawLevelCard],
  ['level-foot', drawLevelFoot],
  ['level-tab', drawLevelTab],
  ['stamp', drawStamp],
  ['tab', drawTab],
  ['icon', drawIcon],
  ['order', drawOrder],
  ['contact', drawContactCode],
  ['prompt', drawPrompt],
  ['purse', drawPurse],
  ['reward', drawReward],
  ['desk', drawDesk],
  ['nine-grid', drawNineGrid],
  ['quiz', drawQuiz],
  ['red-packets', drawRedPackets],
  ['roll-room', drawRollRoom],
  ['invitation', drawInvitation],
  ['web-game', drawWebGame],
  ['nurture', drawNurture],
  ['turnover', drawTurnover],
])

function decode(text: string): string {
  try {
    // Throws a URIError on a broken escape such as "%E0%A4%A"; the raw text then serves as the
    // key, so the path still gets a picture.
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/**
 * Draws the picture that the image host shows under `path`, such as "figure/17.png", as an SVG. There is a
 * picture for every path, and always the same one; the file extension doesn't matter.
 */
export function drawPicture(path: string): string {
  // The partner keeps its pictures in a folder of their own.
  const [, place = '', query = ''] = /^\/*(?:n0\/)?([^?#]*)\??([^#]*)/.exec(path) ?? []
  // The extension goes before the split, so "card/SP/3.png" gives the family "card" and the key
  // "SP/3". The key keeps any further slashes, and the `s` flag lets it hold a line break.
  const [, family = '', key = ''] = /^([^/]*)\/?(.*)$/s.exec(place.replace(/(\.(png|jpe?g|gif|webp|svg))?\/?$/i, '')) ?? []
  const draw = FAMILIES.get(family)
  // Decoding comes after the path was cut at "?" and "#", so an escaped "%3F" stays in the key and
  // starts no query.
  return draw ? draw(decode(key), new URLSearchParams(query)) : drawFigure(decode(place), false)
}
