/** One of the grades that a buyer can give. */
export interface GradeChoice {
  id: number
  title: string
  active: boolean
  text_color: string
}

/** What a buyer says about one goods of an order. */
export interface AppraiseItem {
  id: number | string
  goods_pic_url: string
  goods_name: string
  content: string
  pic_list: string[]
  grade: GradeChoice[]
  grade_level: number
  is_anonymous: boolean
}

export const gradeChoices = (chosen = 3): GradeChoice[] =>
  [
    { id: 3, title: '好评', text_color: '#ff4544' },
    { id: 2, title: '中评', text_color: '#ff964a' },
    { id: 1, title: '差评', text_color: '#606e78' },
  ].map((choice) => ({ ...choice, active: choice.id === chosen }))
