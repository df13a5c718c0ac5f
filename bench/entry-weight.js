/** What a person's first visit has to fetch before it stands still. */
export default async function entryWeight(newPhone, app) {
  const { page, open } = await newPhone()
  await open()
  return [{ name: 'JavaScript of the entry page, gzipped', value: (await app.scriptWeight(page)) / 1000, unit: 'kB', goal: 90 }]
}
