import { gzipSync } from 'node:zlib'

/** What a person's first visit has to fetch before it stands still. */
export default async function entryWeight(newPhone) {
  const { page, open } = await newPhone()
  const scripts = []
  page.on('response', (response) => {
    if (response.request().resourceType() === 'script') scripts.push(response.body())
  })
  await open()
  const bytes = (await Promise.all(scripts)).reduce((sum, script) => sum + gzipSync(script).length, 0)
  return [{ name: 'JavaScript of the entry page, gzipped', value: bytes / 1000, unit: 'kB', goal: 90 }]
}
