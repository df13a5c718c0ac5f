import type { EndpointOf } from '@/domain/answers'
import type { EndpointName } from '@/domain/endpoints'
import { addressOf } from './api'

/** The endpoints that a page may be given by a link, each with the parameters that may come along. */
export type LinkedEndpoints = Partial<Record<EndpointName, readonly string[]>>

/**
 * An address that came with a link, if it is one of those that the page is for. Anybody can write a link,
 * and what a page asks is asked in the name of whoever opens it: keep the list to what the page can't do without.
 */
export function linkedEndpoint<Allowed extends LinkedEndpoints>(
  url: unknown,
  allowed: Allowed,
): EndpointOf<keyof Allowed & string> | undefined {
  if (typeof url !== 'string') return undefined
  const fits = ([name, parameters]: [string, readonly string[]]) => {
    const known = addressOf(name as EndpointName)
    const query = url.slice(known.length)
    if (!url.startsWith(known) || !/^([&?][^#]*)?$/.test(query)) return false
    return [...new URLSearchParams(query.slice(1)).keys()].every((parameter) => parameters.includes(parameter))
  }
  return Object.entries(allowed).some(fits) ? (url as EndpointOf<keyof Allowed & string>) : undefined
}
