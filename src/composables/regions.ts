import { api } from '@/core/asking/api'
import { request } from '@/core/asking/request'
import { codes } from '@/domain/api-response'
import type { Region } from '@/domain/parcels/address'
import { phone } from '@/kit'

const TREE = '_DISTRICT'

/** The provinces with their cities and districts, which are asked for once and then kept on the phone. */
export async function regionTree(): Promise<Region[]> {
  const stored = phone.storage.get<Region[]>(TREE)
  if (Array.isArray(stored) && stored.length) return stored
  const { code, msg, data } = await request({ url: api.default.district })
  if (code !== codes.ok || !data?.list?.length) throw { msg: msg || '地区加载失败，请重试' }
  phone.storage.set(TREE, data.list)
  return data.list
}
