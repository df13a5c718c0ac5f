import { api } from '@/core/api'
import { request } from '@/core/request'
import { phone } from '@/kit'
import type { MiniProgram, ShareContent } from '@/kit/sharing'
import { webAddresses } from '@/siteinfo'

/** Sends something to a friend as a card of the mini program; `path` is its route there. */
export async function sendCard({ path, ...content }: ShareContent & Pick<MiniProgram, 'path'>): Promise<void> {
  const { data } = await request({ url: api.share.get_app_jump })
  const { sharing_sets = '', env_type = 0 } = data?.app_config ?? {}
  const miniProgram = { id: sharing_sets, path: path.replace(/^\//, ''), type: Number(env_type) }
  await phone.sharing.share({ href: webAddresses.downloadPage, ...content, miniProgram })
}
