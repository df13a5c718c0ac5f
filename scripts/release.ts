import { createHash } from 'node:crypto'
import type { Plugin, ResolvedConfig } from 'vite'

const OWN = String.raw`(https?://[\w.:-]+)?/`
const folder = new RegExp(`^${OWN}(\\S*/)?$`)
const page = /^https?:\/\/\S+$/

/** The addresses that a release is built with: the form of each, and an example of it. */
const addresses: Record<string, [form: RegExp, example: string]> = {
  VITE_API_ROOT: [new RegExp(`^${OWN}\\S*\\?\\S+$`), 'https://api.example.com/web/index.php?_mall_id=1'],
  VITE_API_ROOT_NEW: [folder, 'https://api.example.com/api/'],
  VITE_IMAGE_HOST: [folder, 'https://img.example.com/'],
  VITE_PARTNER_IMAGE_HOST: [folder, 'https://img.partner.example.com/'],
  VITE_PRIVACY_PAGE: [page, 'https://www.example.com/privacy.html'],
  VITE_USER_AGREEMENT: [page, 'https://www.example.com/agreement.html'],
  VITE_WALLET_PAGE: [page, 'https://www.example.com/wallet.html'],
  VITE_DOWNLOAD_PAGE: [page, 'https://www.example.com/download.html'],
  VITE_APP_STORE_URL: [page, 'https://apps.apple.com/app/id1234567890'],
  VITE_PARTNER_SHOP_LOGIN: [page, 'https://shop.partner.example.com/api/login/thirdLogin'],
  VITE_ALI_AUTH: [/^https?:\/\/\S+[^/]$/, 'https://api.example.com/web'],
  VITE_OWN_DOMAIN: [/^[\w-]+(\.[\w-]+)+$/, 'www.example.com'],
}

/** What is wrong with these settings, in words for whoever builds; nothing for the local shop, which needs none. */
export function faultsOf(settings: Record<string, string | undefined>): string[] {
  const all = Object.entries(addresses)
  if (!all.some(([name]) => settings[name])) return []
  return all
    .filter(([name, [form]]) => !form.test(settings[name] ?? ''))
    .map(([name, [, example]]) => `${name} is ${settings[name] ? `"${settings[name]}"` : 'missing'}. Its form: ${example}`)
}

/** The scripts in the document itself, as a content security policy names them. */
export function inlineScripts(document: string): string {
  const scripts = [...document.matchAll(/<script(?: type="importmap")?>([^]*?)<\/script>/g)]
  return scripts.map(([, script]) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`).join(' ')
}

/** A release is what is built for servers of its own. Its settings are looked at before anybody meets a wrong one. */
export function release(): Plugin {
  let config: ResolvedConfig
  let scripts = ''
  return {
    name: 'release',
    apply: 'build',
    configResolved(resolved) {
      config = resolved
      const faults = faultsOf(config.env)
      if (faults.length) throw new Error(`This can't be released yet, see RELEASING.md:\n  ${faults.join('\n  ')}\n`)
    },
    writeBundle(_, { 'index.html': document }) {
      if (document?.type === 'asset') scripts = inlineScripts(String(document.source))
    },
    /** After the long list of files. */
    closeBundle() {
      if (config.env.VITE_API_ROOT) config.logger.info(`\nFor a content security policy: script-src 'self' ${scripts}`)
    },
  }
}
