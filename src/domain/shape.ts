/**
 * What data must have to be of use, told by an example: `0` stands for a number (servers may send it as text), `''` for
 * any text or number, `[]` for a list, `[{ id: 0 }]` for a list of such rows. What may be missing is left out.
 */
export type Shape<T = any> = unknown extends T
  ? any
  : T extends null | undefined
    ? never
    : T extends readonly (infer Row)[]
      ? readonly Shape<Row>[]
      : T extends object
        ? { [Field in keyof T]?: Shape<T[Field]> }
        : string | number

const isNothing = (value: unknown): boolean => value === null || value === undefined || value === ''
/** Servers write an empty record as an empty list. */
const isEmptyList = (value: unknown): boolean => Array.isArray(value) && !value.length

function fitted(value: any, shape: Shape): any {
  if (shape === 0) return isNothing(value) || Number.isNaN(Number(value)) ? undefined : value
  if (typeof shape !== 'object') return typeof value === 'string' || typeof value === 'number' ? value : undefined
  if (Array.isArray(shape)) {
    if (isNothing(value)) return []
    if (!Array.isArray(value)) return undefined
    return shape.length ? value.filter((row) => inShape(row, shape[0]) !== undefined) : value
  }
  const record = isNothing(value) || isEmptyList(value) ? {} : value
  if (typeof record !== 'object' || Array.isArray(record)) return undefined
  for (const [field, wanted] of Object.entries(shape)) {
    const found = fitted(record[field], wanted as Shape)
    if (found === undefined) return undefined
    record[field] = found
  }
  return record
}

/**
 * The data when it can be used, otherwise nothing. Inside a record, a list or record that is left out counts as empty;
 * rows that can't be used are left out.
 */
export const inShape = <T>(data: unknown, shape: Shape<T>): T | undefined => (isNothing(data) ? undefined : fitted(data, shape))
