/*
 * Gathers handlers defined elsewhere into one group, under the keys that calls use.
 */
import type { Handlers } from '../../handler'
import { cashDetail, convertInfo } from '../purses'
import { articleIn } from './article'
import { question } from './question'

export const vexoPlay = {
  article: articleIn,
  convert_info: convertInfo,
  logDetail: cashDetail,
  wallets: question.wallets,
} satisfies Handlers
