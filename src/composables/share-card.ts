import { request } from '@/core/asking/request'
import { askPrograms, type Programs } from '@/core/mini-program'
import { phone } from '@/kit'
import type { ShareContent } from '@/kit/other-apps'
import type { MiniProgram } from '@/kit/shell'
import { webAddresses } from '@/siteinfo'

/**
 * Sends something to a friend as a card of the mini program; `path` is its route there.
 * Campaigns have a program of their own, `share_appid`.
 */
export async function sendCard(
  { path, ...content }: ShareContent & Pick<MiniProgram, 'path'>,
  program: keyof Pick<Programs, 'sharing_sets' | 'share_appid'> = 'sharing_sets',
): Promise<void> {
  const { [program]: id = '', env_type = 0 } = await askPrograms(request)
  const miniProgram = { id, path: path.replace(/^\//, ''), type: Number(env_type) }
  await phone.sharing.share({ href: webAddresses.downloadPage, ...content, miniProgram })
}
