import { ACCESS_TOKEN, clientHeaders } from '@/core/client-headers'
import { rememberedPages } from '@/kit/address-bar'
import { identity, keepEdges } from '@/kit/identity'
import { askAhead } from '@/kit/net'
import { isPhone, standsInItself } from '@/kit/outer-window'
import { storage } from '@/kit/storage'
import type { FirstPage } from './draw'

declare const FIRST_PAGE: FirstPage

/** Asks for what the entry page shows, in the words in which the app will ask for it. */
function askForFirstPage() {
  const accessToken: unknown = storage.get(ACCESS_TOKEN)
  const headers = clientHeaders(identity(), typeof accessToken === 'string' ? accessToken : '')
  for (const url of FIRST_PAGE.requests) askAhead({ url, headers })
}

/** Runs in the document itself, while the app's code is on its way. */
function open() {
  if (standsInItself() || !isPhone()) return
  const { content } = document.getElementById('opening') as HTMLTemplateElement
  const [styles, frame] = content.children
  document.head.append(styles)
  const [path] = (rememberedPages().at(-1) ?? FIRST_PAGE.path).split('?')
  if (path !== FIRST_PAGE.path) return
  keepEdges(identity())
  document.getElementById('app')?.prepend(frame)
  // The frame is drawn first.
  requestAnimationFrame(() => setTimeout(askForFirstPage))
}

open()
