import { ACCESS_TOKEN, clientHeaders } from '@/core/asking/client-headers'
import { rememberedPages } from '@/kit/address-bar'
import { identity, keepEdges } from '@/kit/identity'
import { askAhead } from '@/kit/net'
import { isPhone, standsInItself } from '@/kit/outer-window'
import { storage } from '@/kit/storage'

/** What the document knows of a page that people open the app on. */
export interface FirstPage {
  path: string
  /** The addresses that it asks at once. */
  requests: string[]
  /** Its code, beside that of the entry page. */
  scripts: string[]
}

/** The entry page comes first. */
declare const FIRST_PAGES: FirstPage[]

/** Asks for what goes into the page, in the words in which the app will ask for it. */
function askFor({ requests }: FirstPage) {
  const accessToken: unknown = storage.get(ACCESS_TOKEN)
  const headers = clientHeaders(identity(), typeof accessToken === 'string' ? accessToken : '')
  for (const url of requests) askAhead({ url, headers })
}

/** Runs in the document itself, while the app's code is on its way. */
function open() {
  const app = document.getElementById('app')
  if (!app || standsInItself() || !isPhone()) return
  const [styles, ...frames] = (document.getElementById('opening') as HTMLTemplateElement).content.children
  document.head.append(styles)
  const [address = FIRST_PAGES[0].path, ...others] = rememberedPages()
  const place = FIRST_PAGES.findIndex(({ path }) => path === address)
  if (place < 0 || others.length) return
  keepEdges(identity())
  app.prepend(frames[place])
  for (const href of FIRST_PAGES[place].scripts)
    document.head.append(Object.assign(document.createElement('link'), { rel: 'modulepreload', crossOrigin: '', href }))
  // The frame is drawn first.
  requestAnimationFrame(() => setTimeout(() => askFor(FIRST_PAGES[place])))
}

open()
