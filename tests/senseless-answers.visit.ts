import { beforeEach, expect, test, vi } from 'vitest'
import type { ApiResponse } from '@/domain/api-response'
import { endpoints, type EndpointName } from '@/domain/endpoints'
import { layers } from '@/kit/feedback'
import { routes } from '@/routes'
import { store } from '@/store'
import { visit } from './visit'

const everywhere = <How>(how: How) =>
  Object.fromEntries(Object.entries(endpoints).flatMap(([group, keys]) => keys.map((key) => [`${group}.${key}`, how])))

/** Nothing stands any more where a list or a record belongs. */
function hollow(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(hollow)
  if (data === null || typeof data !== 'object') return data
  return Object.fromEntries(Object.entries(data).map(([field, value]) => [field, typeof value === 'object' ? null : value]))
}

/** What links to pages tell them, for all pages at once. */
const QUERY = 'id=1&series_id=1&box_id=1&play_id=1&type=1&goods_id=1&params=%7B%22series_id%22%3A1%7D'
