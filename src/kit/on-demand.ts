type Service = Record<string, (...all: any[]) => Promise<unknown>>

/** Stands in for a service whose functions all give promises; its code comes with the first call of one of them. */
export const onDemand = <T extends object>(
  load: () => Promise<{ [Name in keyof T]: T[Name] & Service[string] }>,
  names: Record<keyof T, true>,
): T =>
  Object.fromEntries(
    Object.keys(names).map((name) => [name, async (...all: unknown[]) => ((await load()) as Service)[name](...all)]),
  ) as T
