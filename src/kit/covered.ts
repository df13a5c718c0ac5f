import { layers } from './feedback'
import { phoneSheet } from './phone-sheet'
import { topPage, type Page } from './stack'

/** Whether something lies over a page now: a sheet or dialog of its own, one of the phone's, or another page. */
export function isCovered(page: Page): boolean {
  const hasPhoneLayer = Boolean(layers.loading?.mask || layers.dialogs.length || layers.sheet || phoneSheet.shown)
  return page !== topPage() || page.layers.size > 0 || hasPhoneLayer
}
