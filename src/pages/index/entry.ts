import { api } from '@/core/asking/api'
import { need } from '@/core/asking/until-there'
import { jump } from '@/core/jump'
import { codes } from '@/domain/api-response'
import { readDate } from '@/domain/dates'
import { DRAW_HOME } from '@/domain/draws/series'
import { phone } from '@/kit'
import { serverNow } from '@/kit/clock'
import { linkTo, readJson, type Query } from '@/kit/query'
import { store } from '@/store'

const SHARED = 'share'
const LAYOUT = 'INDEX_MALL'
const FRESH_FOR = 10 * 60_000

/** The designed layout of the homes, as the app keeps it. */
interface HomeLayoutCache {
  time?: string
  type?: string
  home_pages?: { navs?: { template?: { data?: { id?: string }[] } }[] }
}

const fromRoot = (path: string) => (path.startsWith('/') ? path : `/${path}`)

function openShared({ params }: Query): void {
  const record = readJson<{ path?: string }>(params)
  if (record?.path) jump({ url: linkTo(fromRoot(record.path), record) })
}

/** Whoever made the code has left a page and its query with the servers. */
async function openScanned(token: string): Promise<void> {
  const answer = await need({ url: api.default.qrcode_parameter, data: { token } })
  if (answer.code !== codes.ok || !answer.data?.detail?.path) return
  void store.dispatch('page/actionSetQeury', null)
  const { path, data } = answer.data.detail
  if (data?.user_id) void store.dispatch('user/setTempParentId', String(data.user_id))
  const page = fromRoot(path)
  if (page !== DRAW_HOME || data?.page_id) jump({ url: linkTo(page, data) })
}

/** Goes on to where a shared link or a scanned code leads, and keeps who has sent the person. */
export async function enter(query: Query): Promise<void> {
  if (query.user_id) void store.dispatch('user/setTempParentId', query.user_id)
  if (query.scene === SHARED) openShared(query)
  else if (query.scene) await openScanned(query.scene)
}

/** What a kept layout says about this page; one older than ten minutes says nothing. */
export function keptLayout(now = serverNow()): { isDesigned: boolean; bringsBackground: boolean } {
  const { time, type, home_pages } = phone.storage.get<HomeLayoutCache>(LAYOUT) || {}
  if (!time || now >= readDate(time) + FRESH_FOR) return { isDesigned: false, bringsBackground: false }
  const blocks = (home_pages?.navs ?? []).flatMap(({ template }) => template?.data ?? [])
  return { isDesigned: type === 'diy', bringsBackground: blocks.some(({ id }) => id === 'background') }
}
