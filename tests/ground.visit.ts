/*
 * Opens the app without an address and expects the market home, with goods drawn on it.
 */
import { expect, test } from 'vitest'
import { visit } from './visit'

test('the app opens on the market home with goods from the service', async () => {
  const phone = await visit()
  await phone.sees('为你推荐')
  await phone.sees('云朵兔')
  expect(phone.route()).toBe('pages/home/index')
})
