import { tellPage } from '@/composables/page/tell-page'
import { phone } from '@/kit'

type List = `plugins/jingdong/vexo-shopping-status/${'vexo-shopping-status' | 'vexo-shopping-returned-status'}`

/** Where a list lies that was opened by a link. */
const SECOND = 1

/**
 * Goes back to the list in which something has changed: it hears of that in `isRefresh`, and what lies between is closed.
 * Where it isn't open, the person comes to the second page of the stack, or the list takes the place of this one.
 */
export function handBack(list: List): void {
  const stack = phone.pages.stack()
  const found = stack.findLastIndex(({ route }) => route === list)
  const place = found < 0 ? SECOND : found
  if (place >= stack.length - 1) return void phone.pages.redirect(`/${list}`)
  tellPage(list, { isRefresh: true }, stack[place])
  phone.pages.back(stack.length - place - 1)
}
