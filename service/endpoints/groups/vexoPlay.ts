import type { Handlers } from '../../handler'
import { articleIn } from './article'
import { cashDetail, convertInfo } from '../purses'
import { question } from './question'

export const vexoPlay = {
  article: articleIn,
  convert_info: convertInfo,
  logDetail: cashDetail,
  wallets: question.wallets,
} satisfies Handlers<'vexoPlay'>
