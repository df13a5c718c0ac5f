export interface Visitor {
  /** By which the customer service knows them again. */
  visiter_id?: string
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

export const hostOf = (address: string) => {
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

/** What the customer service is told where its address leaves room for it. */
const known = ({ visiter_id = '', nickname, avatar = '' }: Visitor): Record<string, string> => ({
  'visiter_id=': `visiter_id=${visiter_id}`,
  'visiter_name=': `visiter_name=${encodeURIComponent(nickname || '游客')}`,
  'avatar=': `avatar=${encodeURIComponent(avatar)}`,
})

/** The address that a web page opens: links to our own site get their scheme, and each is told who is logged in. */
export function completeAddress(link: string, { ownDomain, customerServiceHost }: WebSettings, visitor?: Visitor): string {
  let address = decoded(link.trim())
  if (!/^[a-z][a-z\d+.-]*:/i.test(address) && address.includes(ownDomain)) address = `https://${address}`
  if (!visitor) return webPage(address)

  const [beforeAnchor, ...anchor] = address.split('#')
  const [path, query = ''] = beforeAnchor.split('?')
  const told = customerServiceHost && hostOf(address) === customerServiceHost ? known(visitor) : {}
  const parameters = query.split('&').filter(Boolean)
  const completed = parameters.map((pair) => told[pair] ?? pair)
  if (visitor.user_id) completed.push(`user_id=${visitor.user_id}`)
  return webPage([completed.length ? `${path}?${completed.join('&')}` : path, ...anchor].join('#'))
}
