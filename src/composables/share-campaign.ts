import type { Life } from '@/composables/page/life'
import { tellUnshared } from '@/core/share'
import { ownId } from '@/core/share-page'
import { linkTo, type QueryInput } from '@/kit/query'
import { picture } from '@/siteinfo'
import { loginFirst } from './login-first'
import { sendCard } from './share-card'

interface Campaign {
  title: string
  /** A picture of the image host. */
  image: string
  route: string
  /** What its link says; it names who sends it. */
  query: (userId: number | string) => QueryInput
}

/** Sends a campaign to a friend, who will count for the person. Gives whether it has gone out. */
export async function shareCampaign(life: Life, { title, image, route, query }: Campaign): Promise<boolean> {
  if (!loginFirst()) return false
  try {
    const path = linkTo(route, query(await life.keep(ownId())))
    await life.keep(sendCard({ path, title, imageUrl: picture(image) }, 'share_appid'))
    return true
  } catch (failure) {
    tellUnshared(failure)
    return false
  }
}
