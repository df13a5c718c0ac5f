/**
 * A record as the text that some addresses carry in `params`: its "%" are doubled, so that readers
 * who decode once too often still find them. `readParams` takes it back.
 */
export const paramsText = (record: object): string => JSON.stringify(record).replace(/%/g, '%25')

/** Gives nothing for a text that was never such a record. */
export function readParams<T = any>(text: string | undefined): T | undefined {
  try {
    return JSON.parse((text ?? '').replace(/%25/g, '%')) ?? undefined
  } catch {
    return undefined
  }
}
