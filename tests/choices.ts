import { expect } from 'vitest'
import type { Field } from '../src/composables/desk/fields'

/**
 * Everything that a form lets the merchant choose, as "title: option". A switch, and what is typed, photographed or
 * picked from what the shop has, counts once, under its title or what stands in its place.
 */
export const choicesIn = (fields: readonly Field[]): string[] =>
  fields.flatMap((field) => {
    if (field.kind === 'own') return []
    const options = field.kind === 'choice' || field.kind === 'wheel' ? field.options : []
    return options.length
      ? options.map(({ label }) => (field.title ? `${field.title}: ${label}` : label))
      : [field.title || field.placeholder!]
  })

/** Fails for a choice that no row looks at, and for a row whose choice is gone. */
export const expectAll = (table: object, fields: readonly Field[]): void =>
  expect(Object.keys(table).sort()).toEqual([...new Set(choicesIn(fields))].sort())
