import { phone } from '@/kit'
import { webAddresses } from '@/siteinfo'
import { ask } from './dialogs'

/** Leads to where the app is downloaded. */
export const openDownload = (): void => void phone.device.openStore(webAddresses.downloadPage)

/** For what can be done only in the app: says so, and leads there. */
export async function offerApp(why: string): Promise<void> {
  if ((await ask(why, { confirmText: '下载App' })).confirm) openDownload()
}
