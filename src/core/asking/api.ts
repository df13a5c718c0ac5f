import type { Endpoint, EndpointOf } from '@/domain/answers'
import type { EndpointName, Group, Key } from '@/domain/endpoints'
import type { Method } from '@/domain/methods'
import { newRootGroups } from '@/domain/new-root-groups'
import { siteinfo, type SiteInfo } from '@/siteinfo'

export type Api = { readonly [G in Group]: { readonly [K in Key<G>]: EndpointOf<`${G}.${K}`> } }

type Roots = Pick<SiteInfo, 'acid' | 'apiroot' | 'apirootNew' | 'siteroot'>

const ADDON_ENTRY = 'app/index.php'

function legacyPrefix({ acid, apiroot, siteroot = '' }: Roots): string {
  if (acid <= 0) return `${apiroot}&r=`
  const site = siteroot.includes(ADDON_ENTRY) ? siteroot.slice(0, siteroot.indexOf(ADDON_ENTRY)) : siteroot
  return `${site}addons/korvat/web/index.php?_acid=${acid}&r=`
}

/** The full address of every endpoint, made from its group and key when it is asked for. */
export function buildApi(roots: Roots): Api {
  const legacy = legacyPrefix(roots)
  const groupAt = (group: string) => {
    const root = newRootGroups.includes(group as Group) ? roots.apirootNew : legacy
    return new Proxy({}, { get: (_, key) => `${root}${group}/${String(key)}` })
  }
  return new Proxy({}, { get: (_, group) => groupAt(String(group)) }) as Api
}

export const api: Api = buildApi(siteinfo)

/** Of an endpoint by its name, such as "order.pay". */
export function addressOf(name: EndpointName): Endpoint<unknown, unknown, never, Method> {
  const [group, key] = name.split('.')
  return (api as unknown as Record<string, Record<string, Endpoint<unknown, unknown, never, Method>>>)[group][key]
}

/** In place of `URL.canParse`, which phones have only since the end of 2023. */
function parsed(url: string, here: string): URL | undefined {
  try {
    return new URL(url, here)
  } catch {
    return undefined
  }
}

/** Whether an address lies under one of the two API roots. */
export function isUnderRoots(roots: Roots, url: string, here = location.href): boolean {
  const target = parsed(url, here)
  if (!target) return false
  return [roots.apirootNew, legacyPrefix(roots)]
    .map((root) => new URL(root, here))
    .some(
      ({ origin, pathname }) =>
        target.origin === origin &&
        (pathname.endsWith('/') ? target.pathname.startsWith(pathname) : target.pathname === pathname),
    )
}

/** Only our own servers learn who asks. */
export const isOurServer = (url: string): boolean => isUnderRoots(siteinfo, url)
