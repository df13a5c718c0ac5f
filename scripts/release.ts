import { createHash } from 'node:crypto'
import { mkdir, rename } from 'node:fs/promises'
import { basename, join } from 'node:path'
import { loadEnv, type Plugin, type ResolvedConfig } from 'vite'

const OWN = String.raw`(https?://[\w.:-]+)?/`
const folder = new RegExp(`^${OWN}(\\S*/)?$`)
const page = /^https?:\/\/\S+$/

/** What a release is built with: the form of each setting, and an example of it. */
const forms: Record<string, [form: RegExp, example: string]> = {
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
  // Who has none there says so with nothing behind the "=".
  VITE_WECHAT_APP_ID: [/^(wx\w+)?$/, 'wx0123456789abcdef'],
  VITE_ALI_AUTH_APPID: [/^\d*$/, '2021001234567890'],
}

/** What is wrong with these settings, in words for whoever builds; nothing for the local shop, which needs none. */
export function faultsOf(settings: Record<string, string | undefined>): string[] {
  const all = Object.entries(forms)
  if (!all.some(([name]) => settings[name])) return []
  return all
    .filter(([name, [form]]) => settings[name] === undefined || !form.test(settings[name]))
    .map(([name, [, example]]) => `${name} is ${settings[name] ? `"${settings[name]}"` : 'missing'}. Its form: ${example}`)
}

const NOBODY = `This would fill dist/ with the local shop, which npm start serves by itself. A release needs the addresses of its servers:
npm run build reads them from .env.release, see RELEASING.md`

/**
 * Allows the scripts in the document itself, and those of the app. Most of them change with every release: so the document brings
 * this part of its policy along, and the servers' header can stay.
 */
function withPolicy(document: string): string {
  const scripts = [...document.matchAll(/<script(?: type="importmap")?>([^]*?)<\/script>/g)]
  const known = scripts.map(([, script]) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`)
  const policy = `<meta http-equiv="Content-Security-Policy" content="script-src 'self' ${known.join(' ')}" />`
  return document.replace(/<meta charset="[^"]*"[^>]*>/, (first) => `${first}\n    ${policy}`)
}

/** A release is what is built for servers of its own. Its settings are looked at before anybody meets a wrong one. */
export function release(): Plugin {
  let config: ResolvedConfig
  return {
    name: 'release',
    apply: 'build',
    config: (_, { mode }) => ({ build: { sourcemap: loadEnv(mode, process.cwd()).VITE_API_ROOT ? 'hidden' : false } }),
    configResolved(resolved) {
      config = resolved
      const faults = faultsOf(config.env)
      if (faults.length) throw new Error(`This can't be released yet, see RELEASING.md:\n  ${faults.join('\n  ')}\n`)
      if (!config.env.VITE_API_ROOT && config.build.outDir === 'dist') throw new Error(NOBODY)
    },
    generateBundle: {
      order: 'post',
      handler(_, { 'index.html': document }) {
        if (config.env.VITE_API_ROOT && document?.type === 'asset') document.source = withPolicy(String(document.source))
      },
    },
    /** Nobody serves the maps. They lie beside the release, for whoever looks for the line of a fault. */
    async writeBundle({ dir = '' }, bundle) {
      const maps = Object.keys(bundle).filter((name) => name.endsWith('.map'))
      if (maps.length) await mkdir(`${dir}-maps`, { recursive: true })
      await Promise.all(maps.map((name) => rename(join(dir, name), join(`${dir}-maps`, basename(name)))))
    },
  }
}
