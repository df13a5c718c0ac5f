export interface Visitor {
  user_id?: number | string
  nickname?: string
  avatar?: string
}

export interface WebSettings {
  /** Our own site; links to it may come without a scheme. */
  ownDomain: string
  /** The only host that learns who the visitor is. */
  customerServiceHost: string
}

const hostOf = (address: string) => {
  try {
    return new URL(address).host
  } catch {
    return ''
  }
}

const decodeOnce = (address: string) => {
  try {
    return decodeURIComponent(address.replace(/%u([0-9a-f]{4})/gi, (_, code) => String.fromCharCode(parseInt(code, 16))))
  } catch {
    return address
  }
}

/** An address that was encoded more often than it was decoded shows no "/" yet. */
function decoded(address: string): string {
  const further = decodeOnce(address)
  return address.includes('/') || further === address ? address : decoded(further)
}

/** Only web pages open in the app; anything else gives empty text. */
export const webPage = (address: string): string => (/^https?:\/\//i.test(address) && hostOf(address) ? address : '')

/**
 * The address that a web page opens: links to our own site get their scheme, and the customer service
 * gets the visitor's id, name and picture where its address leaves room for them.
 */
export function completeAddress(address: string, settings: WebSettings, visitor?: Visitor): string {
  let full = decoded(address.trim())
  if (!/^[a-z][a-z\d+.-]*:/i.test(full) && full.includes(settings.ownDomain)) full = `https://${full}`
  if (hostOf(full) !== settings.customerServiceHost || !visitor) return webPage(full)

  const [path, query = ''] = full.split('?')
  const known: Record<string, string> = {
    'visiter_id=': `visiter_id=${visitor.user_id ?? ''}`,
    'visiter_name=': `visiter_name=${encodeURIComponent(visitor.nickname || '游客')}`,
    'avatar=': `avatar=${encodeURIComponent(visitor.avatar ?? '')}`,
  }
  const parameters = query
    .split('&')
    .filter(Boolean)
    .map((pair) => known[pair] ?? pair)
  if (visitor.user_id) parameters.push(`user_id=${visitor.user_id}`)
  return webPage(parameters.length ? `${path}?${parameters.join('&')}` : path)
}
