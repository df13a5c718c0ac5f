import { getMultipartBoundary, parseMultipart } from '@remix-run/multipart-parser'
import { isRecord } from '../src/kit/query'
import { fieldsOf, SentFile, type Fields } from './fields'
import { isTaken, parse, plain } from './world/outside'

/** A list as it comes in, by the places that are named: whoever names its four billionth makes no room for the others. */
class Places extends Map<string, unknown> {}

function toData(value: unknown): unknown {
  if (value instanceof Places)
    return [...value].sort(([one], [other]) => Number(one) - Number(other)).map(([, item]) => toData(item))
  return value instanceof Map ? Object.fromEntries([...value].map(([name, item]) => [name, toData(item)])) : value
}

/** An end of a price range as somebody has typed it, in cents; undefined for what is no price. */
export function priceLimit(text: string): number | undefined {
  const yuan = text === '' ? NaN : Number(text)
  return yuan >= 0 ? Math.round(yuan * 100) : undefined
}

/** Puts "detail[0][id]" = 5 where it belongs. Names that are taken are dropped. */
function assign(target: Map<string, unknown>, name: string, value: unknown): void {
  const path = name.replace(/\]/g, '').split('[')
  if (path.some(isTaken)) return
  let level = target
  for (const [index, step] of path.entries()) {
    const place = level instanceof Places && !step ? String(level.size) : step
    if (index === path.length - 1) return void level.set(place, value)
    const known = level.get(place)
    const next = known instanceof Map ? known : /^\d*$/.test(path[index + 1]) ? new Places() : new Map<string, unknown>()
    level.set(place, next)
    level = next
  }
}

/** Forms of buyers are far shorter; each field costs far more than its letters. */
const MOST_FIELDS = 2000

function fromPairs(pairs: Iterable<[string, unknown]>, most: number): Record<string, unknown> {
  const data = new Map<string, unknown>()
  let count = 0
  for (const [name, value] of pairs) {
    if (++count > most) throw new Error(`more than ${most} fields`)
    assign(data, name, value)
  }
  return plain(toData(data))
}

/** A form with files has few of them; each costs far more than its letters. */
const MOST_PARTS = 100

function* partsOf(body: Uint8Array<ArrayBuffer>, type: string): Generator<[string, unknown]> {
  const limits = { maxParts: MOST_PARTS, maxFileSize: Infinity, maxTotalSize: Infinity }
  for (const part of parseMultipart(body, { boundary: getMultipartBoundary(type) ?? '', ...limits })) {
    // Of a body in one piece each part is one, too: no picture is copied here.
    const [bytes = new Uint8Array()] = part.content as Uint8Array<ArrayBuffer>[]
    yield [part.name ?? '', part.isFile ? new SentFile(bytes) : part.text]
  }
}

export const PICTURE_TOO_LARGE = '图片不能超过10M'

/** What people write or choose is far shorter; only pictures and the merchant's pools hold more. */
export const LONGEST = 200_000

/** Of all that is on its way at once. In bytes. */
const MOST_COMING = 200 * 1024 * 1024
/** What is on its way, by who began first: of those who send slowly there is no end. */
const coming = new Map<ReadableStreamDefaultReader<Uint8Array>, number>()

/** Whoever sends it may take their time to stop. */
function turnAway(reader: ReadableStreamDefaultReader<Uint8Array>): void {
  coming.delete(reader)
  void reader.cancel().catch(() => {})
}

function makeRoom(): void {
  let held = [...coming.values()].reduce((sum, length) => sum + length, 0)
  for (const [reader, length] of coming) {
    if (held <= MOST_COMING) return
    held -= length
    turnAway(reader)
  }
}

/** What a request brings, of which no more than `most` bytes are ever read, whatever it says about its length. */
export async function readBody({ body }: Request, most = LONGEST): Promise<Uint8Array<ArrayBuffer>> {
  if (!body) return new Uint8Array()
  const parts: Uint8Array[] = []
  const reader = body.getReader()
  let length = 0
  coming.set(reader, length)
  try {
    for (let part = await reader.read(); part.value; part = await reader.read()) {
      length += part.value.length
      if (length > most) turnAway(reader)
      if (!coming.has(reader)) break
      parts.push(part.value)
      coming.set(reader, length)
      makeRoom()
    }
    if (!coming.has(reader)) throw new Error('more than there is room for')
  } finally {
    coming.delete(reader)
  }
  const whole = new Uint8Array(length)
  let end = length
  for (const part of parts.reverse()) whole.set(part, (end -= part.length))
  return whole
}

/** The fields of a request, however they were encoded; of the shop's own people there may be more. */
export async function readFields(
  { url, method, headers }: Request,
  body: Uint8Array<ArrayBuffer>,
  most = MOST_FIELDS,
): Promise<Record<string, unknown>> {
  const query = fromPairs(new URL(url).searchParams, most)
  if (method !== 'POST') return query
  const type = headers.get('Content-Type') ?? ''
  if (type.includes('multipart/form-data')) return { ...query, ...fromPairs(partsOf(body, type), most) }
  const text = new TextDecoder().decode(body)
  if (type.includes('application/x-www-form-urlencoded')) return { ...query, ...fromPairs(new URLSearchParams(text), most) }
  const record: unknown = parse(text || '{}')
  return { ...query, ...fromPairs(Object.entries(isRecord(record) ? record : {}), most) }
}

/** The same for pages that go on without: nothing, where it can't be read. */
export const readData = async (request: Request): Promise<Fields> =>
  readBody(request)
    .then((body) => readFields(request, body))
    .then(fieldsOf, () => fieldsOf({}))
