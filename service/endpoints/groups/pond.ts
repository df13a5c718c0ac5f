/*
 * Serves the prize rings: what a ring looks like, its rules, single and collected draws, the
 * record of wins and a poster. Requests find their grid by number in world.nineGrids, which also
 * keeps the draws and the chances left. kindOf sorts each prize into a kind, and pictures, type
 * numbers and record tabs all follow from that. Goods that were won go on to the checkout, and
 * recordOf shows whether they have been ordered.
 */
import type { Value } from '../../../src/domain/answers'
import { prizeKinds } from '../../../src/domain/campaigns/nine-grid'
import { localDateTime } from '../../../src/domain/dates'
import { pageOf, type Call, type Handlers } from '../../handler'
import { choiceOf } from '../../records/goods'
import { CERTAIN, isBlank, winName, type GridDraw, type GridPrize, type NineGrid } from '../../world/campaigns/nine-grids'
import type { World } from '../../world/index'
import { checkoutOfWins } from '../mall-checkout'
import { shareLink } from '../posters'

const PAGE = '/plugins/pond/index/index'

type Kind = keyof typeof prizeKinds

/** A red packet is paid in 岚豆. */
function kindOf({ gives, styleId }: GridPrize): Kind {
  // A style decides before anything that the prize gives. Without one, beans become 'cash', other
  // gifts keep their own kind, and a prize that gives nothing is 'blank'.
  if (styleId) return 'goods'
  return gives?.kind === 'beans' ? 'cash' : ((gives?.kind as Kind | undefined) ?? 'blank')
}

/** The tabs of the records. */
const tabs: Record<string, Kind> = { integral: 'points', coupon: 'coupon', cash: 'cash', goods: 'goods' }

/**
 * Falls back to the picture of the kind when the prize has no style, the style is not found or its
 * goods have no cover.
 */
const pictureOf = ({ goods }: World, prize: GridPrize): string =>
  (prize.styleId && goods.byStyle(prize.styleId)?.goods.cover) || `/img/reward/${kindOf(prize)}.png`

/** What can be won, and how likely it is: as the dice fall. */
function rulesOf({ isDaily, price, paidDraws, comesWith, prizes }: NineGrid): string {
  // Entries that do not apply turn into false, undefined or 0 and are filtered out below, so a
  // grid with a price of 0 says nothing about paid draws.
  const ways = [
    isDaily && '每天可免费抽奖1次，完成每日任务可获得更多免费次数。',
    comesWith &&
      `在活动系列中每抽赏${comesWith.every}次，赠送1次免费抽奖，自动开奖；在设置中打开“九宫格手动抽奖”，即可自己来抽。`,
    price && `免费次数用完后，每次抽奖消耗${price}积分，每天最多${paidDraws}次。`,
    '积分、红包和优惠券即时到账，红包以岚豆发放；商品请在“我的中奖记录”中兑换，包邮到家。',
    '奖品每日限量，当日派完后抽中该奖品视为“谢谢参与”，次日零点补足；商品以商城库存为限。',
  ]
  const rows = prizes.map(({ name, chance, stock }) => {
    // Chances are parts of CERTAIN: a quarter of it reads "25.00%". A stock of 0 or none at all is
    // shown as a dash.
    const cells = [name, `${((chance / CERTAIN) * 100).toFixed(2)}%`, stock ? `${stock}份` : '-']
    return `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`
  })
  const texts = ways.filter(Boolean).map((text) => `<p>${text}</p>`)
  return `${texts.join('')}<table style="width:100%"><tr><th>奖品</th><th>中奖概率</th><th>每日数量</th></tr>${rows.join('')}</table>`
}

/** Strangers see what waits for them. */
const chancesOf = ({ world, account }: Call, grid: NineGrid) => ({
  oppty: account ? world.nineGrids.paidLeft(account, grid) : grid.paidDraws,
  free_oppty: account ? world.nineGrids.free(account, grid) : Number(Boolean(grid.isDaily)),
})

const recordOf = (world: World, draw: GridDraw) => {
  const { id, at, grid, prize, piece } = draw
  // Goods stay open, status 0, until an order exists under their winName. Without a piece only a
  // blank has status 0; points, coupons and red packets have 1 from the start.
  const isOpen = piece ? !world.sales.isOrdered(winName(draw)) : isBlank(prize)
  return {
    id,
    name: prize.name,
    type: prizeKinds[kindOf(prize)],
    status: isOpen ? 0 : 1,
    activity: { name: grid.name },
    created_at: localDateTime(at),
    goods: { id: piece?.goods.id ?? 0 },
    attr_list: piece ? choiceOf(piece.goods, piece.style) : [],
    attr_id: piece?.style.id ?? 0,
  }
}

const checkout = checkoutOfWins(({ world, me }, { number }) => {
  // Looks the draw up under the caller. The name returned is the one that recordOf asks isOrdered
  // about, so both must go on using winName.
  const draw = world.nineGrids.own(me(), number('pond_id'))
  return { name: winName(draw), piece: draw.piece }
})

/** The lotteries on a ring of prizes. */
export const pond = {
  ...checkout,
  index(call: Call<{ id: Value }>) {
    const { world, account, number } = call
    const grid = world.nineGrids.grid(number('id'))
    // Also true for strangers, who have no preference that could turn it off.
    const turnsAlone = grid.comesWith && !account?.preferences.is_auto_pond
    return {
      ...chancesOf(call, grid),
      setting: {
        open_stock: 1,
        open_integer: grid.price ? 1 : 0,
        deplete_integral_num: grid.price,
        rule: rulesOf(grid),
        remark: turnsAlone ? '抽赏赠送的抽奖会自动开奖，奖品见“我的中奖记录”' : '',
        bg_pic: `/img/nine-grid/${encodeURIComponent(`${grid.name}|${grid.slogan}`)}.png`,
        bg_color_type: 'gradient',
        ...(grid.isDaily
          ? { bg_color: '#ff5a4d', bg_gradient_color: '#ffb26b' }
          : { bg_color: '#7a5cff', bg_gradient_color: '#f08bd8' }),
      },
      list: grid.prizes.map((prize) => ({
        id: prize.id,
        name: prize.name,
        image_url: pictureOf(world, prize),
        type: prizeKinds[kindOf(prize)],
        stock: Math.max(0, world.nineGrids.left(prize)),
        origin_stock: prize.stock,
      })),
    }
  },
  setting: ({ world, number }: Call<{ id: Value }>) => ({ setting: { rule: rulesOf(world.nineGrids.grid(number('id'))) } }),
  /** Agrees to the points that the person was told, so that nothing meant to be free costs something. */
  lottery(call: Call<{ id: Value; series_id?: Value }>) {
    const { world, me, agree, number } = call
    const grid = world.nineGrids.grid(number('id'))
    // Stands before the draw, so that a refusal here leaves nothing drawn. The price goes in times
    // a hundred: 20 points are agreed to as 2000.
    agree(world.nineGrids.priceOf(me(), grid) * 100)
    const { prize } = world.nineGrids.draw(me(), grid)
    // chancesOf is asked after the draw, so the app gets the numbers that are left now.
    return { id: prize.id, ...chancesOf(call, grid) }
  },
  lottery_pond_all({ world, me, number }: Call<{ id: Value; series_id?: Value }>) {
    world.nineGrids.drawAll(me(), world.nineGrids.grid(number('id')))
  },
  prize({ world, me, choice, number }: Call<{ page: Value; status: Value }>) {
    const tab = choice('status', tabs)
    // A tab shows its own kind only, and no tab stands for blanks. Without a tab blanks are left
    // out, unless the person has chosen to see all records.
    const isShown = ({ prize }: GridDraw) =>
      tab ? kindOf(prize) === tab : Boolean(me().preferences.is_show_all_record) || !isBlank(prize)
    // Filters before paging, so hidden blanks leave no gaps in a page.
    const rows = pageOf(world.nineGrids.drawnBy(me()).filter(isShown), number('page', 1)).rows
    return { list: rows.map((draw) => recordOf(world, draw)) }
  },
  poster(call: Call<{ activity_id: Value }>) {
    const { world, account, number } = call
    // The account may be missing here: strangers get the same poster without nickname and avatar.
    // Only prizes with a style lend it their pictures.
    const grid = world.nineGrids.grid(number('activity_id'))
    return {
      name: grid.name,
      remark: grid.slogan,
      nickname: account?.nickname,
      avatar: account?.avatar,
      pic_list: grid.prizes.filter(({ styleId }) => styleId).map((prize) => pictureOf(world, prize)),
      link: shareLink(call, `${PAGE}?activity_id=${grid.id}`),
    }
  },
} satisfies Handlers
