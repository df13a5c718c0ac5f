import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'

/** What a person's first visit has to fetch before it stands still. */
export default async function entryWeight(newPhone, app) {
  const { page, open } = await newPhone()
  await open()
  const document = gzipSync(readFileSync(join(app.folder, 'index.html'))).length
  return [
    { name: 'JavaScript of the entry page, gzipped', value: (await app.scriptWeight(page)) / 1000, unit: 'kB', goal: 90 },
    { name: 'the document with its first pages, gzipped', value: document / 1000, unit: 'kB', goal: 25 },
  ]
}
