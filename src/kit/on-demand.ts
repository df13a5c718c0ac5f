type Service = Record<string, (...all: any[]) => Promise<unknown>>

/** Stands in for a service whose code comes with its first use. */
export const onDemand = <T extends object>(load: () => Promise<{ [Name in keyof T]: T[Name] & Service[string] }>): T =>
  new Proxy({} as T, {
    get: (own, name) =>
      Reflect.get(own, name) ?? (async (...all: unknown[]) => ((await load()) as Service)[String(name)](...all)),
  })
