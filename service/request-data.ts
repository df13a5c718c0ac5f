import { isRecord } from '../src/kit/query'
import { isTaken, parse, plain } from './world/outside'

/** The most places that a list may leave empty at once: somebody could name its four billionth first. */
const WIDEST_GAP = 1000
const isFarOut = (record: unknown, step: string) => Array.isArray(record) && Number(step) > record.length + WIDEST_GAP

/** An end of a price range as somebody has typed it, in cents; undefined for what is no price. */
export function priceLimit(text: string): number | undefined {
  const yuan = text === '' ? NaN : Number(text)
  return yuan >= 0 ? Math.round(yuan * 100) : undefined
}

/** Puts "detail[0][id]" = 5 where it belongs. Names that are taken, or far behind a list, are dropped. */
function assign(target: Record<string, any>, name: string, value: unknown): void {
  const path = name.replace(/\]/g, '').split('[')
  if (path.some(isTaken)) return
  let record: any = target
  for (const [index, step] of path.slice(0, -1).entries()) {
    if (isFarOut(record, step)) return
    const next = /^\d*$/.test(path[index + 1]) ? [] : {}
    if (record[step] === null || typeof record[step] !== 'object') record[step] = next
    record = record[step]
  }
  const last = path.at(-1) as string
  if (isFarOut(record, last)) return
  if (Array.isArray(record) && last === '') record.push(value)
  else record[last] = value
}

function fromPairs(pairs: Iterable<[string, unknown]>): Record<string, any> {
  const data = {}
  for (const [name, value] of pairs) assign(data, name, value)
  return plain(data)
}

/** A file that somebody sends. What it says about itself is left out: only its content counts. */
export class SentFile {
  constructor(readonly bytes: Uint8Array<ArrayBuffer>) {}
}

const readForm = (form: FormData) =>
  Promise.all(
    [...form].map(async ([name, value]): Promise<[string, unknown]> => [
      name,
      typeof value === 'string' ? value : new SentFile(new Uint8Array(await value.arrayBuffer())),
    ]),
  )

/** What people write or choose is far shorter; only pictures and the merchant's pools hold more. */
export const LONGEST = 200_000

/** What a request brings, of which no more than `most` bytes are ever read, whatever it says about its length. */
export async function readBody({ body }: Request, most = LONGEST): Promise<Uint8Array<ArrayBuffer>> {
  const parts: Uint8Array[] = []
  let length = 0
  const reader = body?.getReader()
  for (let part = await reader?.read(); part?.value; part = await reader?.read()) {
    length += part.value.length
    if (length > most) {
      // Whoever sends it may take their time to stop.
      void reader?.cancel().catch(() => {})
      throw new Error(`more than ${most} bytes`)
    }
    parts.push(part.value)
  }
  const whole = new Uint8Array(length)
  let end = length
  for (const part of parts.reverse()) whole.set(part, (end -= part.length))
  return whole
}

/** The fields of a request, however they were encoded. */
export async function readFields({ url, method, headers }: Request, body: Uint8Array<ArrayBuffer>): Promise<Record<string, any>> {
  const query = fromPairs(new URL(url).searchParams)
  if (method !== 'POST') return query
  const type = headers.get('Content-Type') ?? ''
  if (type.includes('multipart/form-data')) {
    const form = await new Response(body, { headers: { 'Content-Type': type } }).formData()
    return { ...query, ...fromPairs(await readForm(form)) }
  }
  const text = new TextDecoder().decode(body)
  if (type.includes('application/x-www-form-urlencoded')) return { ...query, ...fromPairs(new URLSearchParams(text)) }
  const record: unknown = parse(text || '{}')
  return { ...query, ...(isRecord(record) && record) }
}

/** The same for pages that go on without: nothing, where it can't be read. */
export const readData = async (request: Request, most?: number): Promise<Record<string, any>> =>
  readBody(request, most).then(
    (body) => readFields(request, body).catch(() => ({})),
    () => ({}),
  )
