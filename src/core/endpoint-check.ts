import { endpoints, type Group } from '@/domain/endpoints'
import { api } from './api'

const addresses = Object.entries(endpoints as Record<Group, readonly string[]>).flatMap(([group, keys]) =>
  keys.map((key) => (api as Record<string, Record<string, string>>)[group][key]),
)

/** Whether an address that came from outside is one of our endpoints, perhaps with further parameters. */
export const isEndpoint = (url: unknown): url is string =>
  typeof url === 'string' &&
  addresses.some((known) => url === known || url.startsWith(`${known}&`) || url.startsWith(`${known}?`))
