import type { Field } from '@/composables/desk/fields'

/** What the merchant says to a comment, and whether others read it. */
export const commentFields: Field[] = [
  { kind: 'text', key: 'reply_content', title: '商家回复', long: true, most: 500, placeholder: '请输入回复内容' },
  { kind: 'switch', key: 'is_show', title: '买家可见' },
]
