import { endpoints, newRootGroups, type Group, type Key } from '@/domain/endpoints'
import { siteinfo, type SiteInfo } from '@/siteinfo'

export type Api = { readonly [G in Group]: { readonly [K in Key<G>]: string } }

type Roots = Pick<SiteInfo, 'acid' | 'apiroot' | 'apirootNew' | 'siteroot'>

const ADDON_ENTRY = 'app/index.php'

function legacyPrefix({ acid, apiroot, siteroot = '' }: Roots): string {
  if (acid <= 0) return `${apiroot}&r=`
  const site = siteroot.includes(ADDON_ENTRY) ? siteroot.slice(0, siteroot.indexOf(ADDON_ENTRY)) : siteroot
  return `${site}addons/korvat/web/index.php?_acid=${acid}&r=`
}

/** The full address of every endpoint. */
export function buildApi(roots: Roots): Api {
  const legacy = legacyPrefix(roots)
  const table = Object.entries(endpoints as Record<Group, readonly string[]>).map(([group, keys]) => {
    const root = newRootGroups.includes(group as Group) ? roots.apirootNew : legacy
    return [group, Object.fromEntries(keys.map((key) => [key, `${root}${group}/${key}`]))]
  })
  return Object.fromEntries(table)
}

export const api: Api = buildApi(siteinfo)

const addresses = Object.values(api as Record<string, Record<string, string>>).flatMap((group) => Object.values(group))

/** Whether an address that came from outside is one of our endpoints, perhaps with further parameters. */
export const isEndpoint = (url: unknown): url is string =>
  typeof url === 'string' &&
  addresses.some((known) => url === known || url.startsWith(`${known}&`) || url.startsWith(`${known}?`))

const roots = [siteinfo.apirootNew, legacyPrefix(siteinfo)].map((root) => new URL(root, location.href))

/** Whether an address lies under one of our two API roots: only there the access token goes. */
export function isOurServer(url: string): boolean {
  const target = new URL(url, location.href)
  return roots.some(
    (root) =>
      target.origin === root.origin &&
      (root.pathname.endsWith('/') ? target.pathname.startsWith(root.pathname) : target.pathname === root.pathname),
  )
}
