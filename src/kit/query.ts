/** What an opener may hand over in an address. Records travel as JSON. */
export type QueryInput = Record<string, unknown>
/** What a page gets: every value decoded once. */
export type Query = Record<string, string>

const decode = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

const toText = (value: unknown) => (value !== null && typeof value === 'object' ? JSON.stringify(value) : String(value ?? ''))

/** The text itself, where it has come encoded as a whole. */
export const unencoded = (text: string): string => (encodeURIComponent(decode(text)) === text ? decode(text) : text)

/** `linkTo('/pages/goods/goods', { id: 5 })` gives "/pages/goods/goods?id=5". */
export function linkTo(path: string, query?: QueryInput): string {
  const pairs = Object.entries(query ?? {})
    .filter(([, value]) => value !== undefined)
    .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(toText(value))}`)
  if (!pairs.length) return path
  return `${path}${path.includes('?') ? '&' : '?'}${pairs.join('&')}`
}

export function parseAddress(url: string): { path: string; query: Query } {
  const [path, ...rest] = url.split('?')
  const query: Query = {}
  for (const pair of rest.join('?').split('&')) {
    if (!pair) continue
    const cut = pair.indexOf('=')
    const key = decode(cut < 0 ? pair : pair.slice(0, cut))
    query[key] = cut < 0 ? '' : decode(pair.slice(cut + 1))
  }
  return { path, query }
}

/** A record that came as JSON text; whatever does not parse counts as missing. */
export function readJson<T = any>(text: unknown): T | undefined {
  if (typeof text !== 'string' || !text) return undefined
  try {
    return JSON.parse(text) ?? undefined
  } catch {
    return undefined
  }
}

/** Whether something that came from storage or the servers is a record, as it should be. */
export const isRecord = (value: unknown): value is Record<string, any> =>
  value !== null && typeof value === 'object' && !Array.isArray(value)
