/** The most places that a list may leave empty at once: somebody could name its four billionth first. */
const WIDEST_GAP = 1000
const isFarOut = (record: unknown, step: string) => Array.isArray(record) && Number(step) > record.length + WIDEST_GAP

/** Puts "detail[0][id]" = 5 where it belongs. Names that would reach into prototypes or far behind a list are dropped. */
function assign(target: Record<string, any>, name: string, value: unknown): void {
  const path = name.replace(/\]/g, '').split('[')
  if (path.some((step) => step === '__proto__' || step === 'constructor' || step === 'prototype')) return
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

const fromPairs = (pairs: Iterable<[string, unknown]>): Record<string, any> => {
  const data = {}
  for (const [name, value] of pairs) assign(data, name, value)
  return data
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

/** What a request carries, however it was encoded; texts that are longer than `most` are nothing that the app sends. */
export async function readData(request: Request, most = Infinity): Promise<Record<string, any>> {
  const query = fromPairs(new URL(request.url).searchParams)
  if (request.method !== 'POST') return query
  const type = request.headers.get('Content-Type') ?? ''
  if (type.includes('multipart/form-data')) return { ...query, ...fromPairs(await readForm(await request.formData())) }
  const text = await request.text()
  if (text.length > most) throw new Error(`${text.length} letters are too many`)
  if (type.includes('application/x-www-form-urlencoded')) return { ...query, ...fromPairs(new URLSearchParams(text)) }
  const body: unknown = text ? JSON.parse(text) : {}
  return { ...query, ...(body as object) }
}
