import { fetchCode, mayNeed } from './code'

type Service = Record<string, (...all: any[]) => Promise<unknown>>

/** Stands in for a service whose functions all give promises; its code comes with the first call of one of them. */
export function onDemand<T extends object>(
  load: () => Promise<{ [Name in keyof T]: T[Name] & Service[string] }>,
  names: Record<keyof T, true>,
): T {
  mayNeed(load)
  let service: Service | undefined
  const standIn =
    (name: string) =>
    async (...all: unknown[]) => {
      service ??= (await fetchCode(load)) as Service
      return service[name](...all)
    }
  return Object.fromEntries(Object.keys(names).map((name) => [name, standIn(name)])) as T
}
