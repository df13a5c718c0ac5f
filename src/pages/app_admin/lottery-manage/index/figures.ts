/*
 * Names the keys and labels of the figures that a panel shows, in display order. Both lists go
 * through one typed builder, so each plain cell is tied to a field of the answer to
 * app_admin.all_num. One sales cell is written out by hand because it draws on two fields.
 */
import type { DataOf } from '@/domain/answers'
import type { Figure } from './FigurePanel.vue'

export type SalesFigures = DataOf<'app_admin.all_num'>['xs_data']
export type ProfitFigures = DataOf<'app_admin.all_num'>['yk_data']

/**
 * Of can't be inferred from the entries, so each call names it, and a key that the answer lacks
 * then fails to compile.
 */
const cells = <Of>(...entries: [key: keyof Of & string, label: string][]): Figure[] =>
  entries.map(([key, label]) => ({ key, label }))

export const profitCells = cells<ProfitFigures>(
  ['xs', '销售额'],
  ['cb', '总成本'],
  ['xn_xs', '虚拟销售'],
  ['xn_cb', '虚拟成本'],
  ['yx_xs', '有效销售'],
  ['yx_cb', '有效成本'],
  ['yk', '有效盈亏'],
  ['xs_lyl', '销售利润率'],
  ['yhq', '优惠券金额'],
  ['jf', '积分支付'],
  ['jf_cb', '商品成本(积分)'],
  ['mw', '魔王奖励积分'],
  ['zx', '最小赏奖励积分'],
  ['zd', '指定商品奖励积分'],
)

export const salesCells: Figure[] = [
  ...cells<SalesFigures>(
    ['fks', '访客数'],
    ['fwl', '访问量'],
    ['zfrs', '支付人数'],
    ['ye_zf', '岚豆支付'],
    ['jf_zf', '积分支付'],
    ['wx_zf', '微信支付'],
    ['wx_cz', '微信充值'],
    ['zfb_cz', '支付宝充值'],
    ['kj_cz', '快捷支付充值'],
    ['xnb_zf', '虚拟币支付'],
  ),
  {
    key: 'bc_rg_cz',
    label: '补偿/人工充值',
    // A bc_cz of 5 and an rg_cz of 3 read "5/3"; without bc_cz the cell stays empty.
    shows: ({ bc_cz, rg_cz }: Partial<SalesFigures>) => (bc_cz === undefined ? '' : `${bc_cz}/${rg_cz}`),
  },
  ...cells<SalesFigures>(
    ['z_xs', '总销售'],
    ['yfs_xs', '一番赏销售'],
    ['xs', '自营销售'],
    ['cb', '自营成本'],
    ['xn_xs', '虚拟销售'],
    ['xn_cb', '虚拟成本'],
    ['yx_xs', '有效销售'],
    ['yx_cb', '有效成本'],
    ['yk', '有效盈亏'],
    ['xs_lyl', '销售利润率'],
  ),
]
