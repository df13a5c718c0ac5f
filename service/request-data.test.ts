/*
 * Sends made-up requests through `readBody` and, for forms, hands its bytes on to `readFields`.
 * The tests cover how field names nest, the cap on multipart parts, and who gives way when too
 * much is coming in at once.
 */
import { expect, test } from 'vitest'
import { readBody, readFields } from './request-data'

const MEGABYTE = 1024 * 1024
/**
 * `Request` takes a stream as its body only if `duplex` is 'half'.
 */
const sent = (body: BodyInit, type: string) =>
  new Request('http://shop/', { method: 'POST', headers: { 'Content-Type': type }, body, duplex: 'half' } as RequestInit)

test.each<[string, string, object]>([
  ['records in lists', 'a[0][id]=1&a[0][name]=x&a[1][id]=2&b[c]=3', { a: [{ id: '1', name: 'x' }, { id: '2' }], b: { c: '3' } }],
  ['places in any order, with gaps', 'a[7]=z&a[4294967290]=last&a[2]=y', { a: ['y', 'z', 'last'] }],
  ['lists that count by themselves', 'a[]=1&a[]=2', { a: ['1', '2'] }],
  ['names that every record has', 'a[toString]=1&__proto__[b]=2&c=3', { c: '3' }],
  ['a field that becomes another one', 'a=1&a[b]=2&a[c]=3', { a: { b: '2', c: '3' } }],
])('a form brings %s', async (_, text, data) => {
  const request = sent(text, 'application/x-www-form-urlencoded')
  expect(await readFields(request, await readBody(request))).toEqual(data)
})

test('a form of countless small files is not taken apart', async () => {
  const part = '--x\r\nContent-Disposition: form-data; name="a"; filename="b"\r\n\r\n1\r\n'
  // At 66 bytes each, 2000 parts make about 132 kB: `readBody` lets that pass, and it is the limit
  // of 100 parts that ends it.
  const request = sent(`${part.repeat(2000)}--x--`, 'multipart/form-data; boundary=x')
  const body = await readBody(request)
  await expect(readFields(request, body)).rejects.toThrow('part count')
})

test('those who never end make room for those who do', async () => {
  const slow = () => {
    let left = 10
    // After ten chunks of 1 MB `pull` never settles, so the stream neither ends nor fails.
    const pull = (stream: ReadableStreamDefaultController) =>
      left-- > 0 ? stream.enqueue(new Uint8Array(MEGABYTE)) : new Promise<void>(() => {})
    return readBody(sent(new ReadableStream({ pull }), 'text/plain'), 11 * MEGABYTE)
  }
  const ends: string[] = []
  for (let one = 0; one < 40; one++) void slow().catch(() => ends.push('turned away'))
  const picture = new Uint8Array(10 * MEGABYTE)
  // Forty times 10 MB is 400 MB, of which 200 may be held: the 20 that began first have to go, and
  // the picture costs at most one more.
  await expect.poll(() => ends.length).toBeGreaterThanOrEqual(20)
  expect((await readBody(sent(picture, 'text/plain'), 11 * MEGABYTE)).length).toBe(picture.length)
  expect(ends.length).toBeLessThan(25)
})
