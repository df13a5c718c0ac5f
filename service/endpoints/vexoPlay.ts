/*
 * Only ties three keys to handlers that come from the article and purse endpoints.
 */
import type { Handlers } from '../handler'
import { articleIn } from './article'
import { cashDetail, convertInfo } from './purses'

export const vexoPlay = {
  article: articleIn,
  convert_info: convertInfo,
  logDetail: cashDetail,
} satisfies Handlers<'vexoPlay'>
