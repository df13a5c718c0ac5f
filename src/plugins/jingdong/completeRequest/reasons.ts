export interface ReasonGroup {
  id: number
  label: string
  reasons: string[]
}

/** Why goods of the partner are exchanged. */
export const RefundArray: ReasonGroup[] = [
  {
    id: 1,
    label: '商品破损/包装问题',
    reasons: ['商品磨损', '商品破损', '商品开裂', '包装简陋', '包装破损', '包装脏污'],
  },
  {
    id: 2,
    label: '少件/发错货/未收到货',
    reasons: ['未收到商品', '少配件', '少赠品', '发错货', '少商品', '空盒'],
  },
  { id: 3, label: '商品与页面描述不符', reasons: [] },
  { id: 4, label: '大小颜色/型号等不合适', reasons: [] },
  { id: 5, label: '商品质量/故障', reasons: ['日期旧/临期', '使用后过敏', '有异味', '其他'] },
]

/** What is sent; empty as long as the choice isn't complete. */
export function reasonText(group?: ReasonGroup, reason = ''): string {
  if (!group || (group.reasons.length && !reason)) return ''
  return `${group.label}  ${reason}`
}
