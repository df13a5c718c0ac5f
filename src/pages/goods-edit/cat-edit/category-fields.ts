import type { Edited, Field } from '@/composables/desk/fields'

/** A category as its editor has it. One that is there already also has its number, and the mark that it is saved by. */
export interface CategoryForm extends Omit<Edited<'app_admin.cat_edit'>, 'id' | 'parents' | 'edition'> {
  level: number
}

/** The parents are chosen by themselves: what is saved is the nearest one, in `parent_id`. */
type CategoryField = Field<CategoryForm & { one?: never; two?: never }>

const levels = ['一级', '二级', '三级'].map((label, place) => ({ label, value: place + 1 }))

export const levelField = (take: (level: number) => unknown): CategoryField => ({
  kind: 'choice',
  key: 'level',
  title: '分类级别',
  required: true,
  options: levels,
  take,
})

interface Wheels {
  /** Only the mall's own categories have a picture that leads somewhere. */
  hasAdvert: boolean
  chosen: (parent: 'one' | 'two') => string
  open: (what: 'one' | 'two' | 'ad') => unknown
}

const picture = (key: 'pic_url' | 'big_pic_url' | 'advert_pic', title: string, note: string): CategoryField => ({
  kind: 'pictures',
  key,
  title,
  note,
  placeholder: `请上传${title}`,
})

/** What a category is called, where it belongs, and how buyers meet it. */
export function categoryFields({ hasAdvert, chosen, open }: Wheels): CategoryField[] {
  const parent = (key: 'one' | 'two', from: number, title: string): CategoryField => ({
    kind: 'link',
    key,
    title,
    required: true,
    placeholder: `请选择归属的${title}`,
    when: ({ level }) => level >= from,
    shows: () => chosen(key),
    open: () => open(key),
  })
  return [
    parent('one', 2, '一级分类'),
    parent('two', 3, '二级分类'),
    { kind: 'text', key: 'name', title: '分类名称', required: true, most: 16, placeholder: '请输入分类名称' },
    { kind: 'number', key: 'sort', title: '排序', required: true, placeholder: '请输入排序' },
    picture('pic_url', '分类图标', '200x200'),
    picture('big_pic_url', '分类大图', '702x212'),
    picture('advert_pic', '分类广告图', '500x184'),
    {
      kind: 'link',
      key: 'advert_url',
      title: '广告链接',
      placeholder: '请选择链接',
      when: () => hasAdvert,
      shows: ({ advert_url }) => advert_url,
      open: () => open('ad'),
    },
    { kind: 'switch', key: 'status', title: '是否启用' },
    { kind: 'switch', key: 'is_show', title: '是否显示' },
  ]
}
