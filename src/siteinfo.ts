import { version } from '../package.json'

/** What a deployment can set at build time, as `VITE_API_ROOT` and so on; the local service answers at the defaults. */
const env = import.meta.env ?? {}
// So that the document's own script carries only those that it needs.
/* @__NO_SIDE_EFFECTS__ */
const set = (name: string, fallback: string): string => env[`VITE_${name}`] || fallback
/** By which a partner knows the app. Set to nothing, it has no such partner. */
/* @__NO_SIDE_EFFECTS__ */
const setId = (name: string, fallback: string): string => env[`VITE_${name}`] ?? fallback

export interface SiteInfo {
  /** Above 0: the legacy servers are reached through the addon of this number. */
  acid: number
  apiroot: string
  apirootNew: string
  /** "release", or the edition of the partners' mini programs that a test build opens. */
  envVersion: string
  aliAuth: string
  authAppid: string
  /** The kind of mini program behind a plugin path: 0 online, 2 internal test. */
  type: number
  version: string
  /** Read only when `acid` is above 0. */
  siteroot?: string
}

export const siteinfo: SiteInfo = {
  acid: Number(set('ACID', '-1')),
  apiroot: set('API_ROOT', '/web/index.php?_mall_id=1'),
  apirootNew: set('API_ROOT_NEW', '/api/'),
  envVersion: set('ENV_VERSION', 'release'),
  aliAuth: set('ALI_AUTH', '/web'),
  authAppid: setId('ALI_AUTH_APPID', '2021007310582946'),
  type: 0,
  version: '1.6.0',
  siteroot: set('SITE_ROOT', '') || undefined,
}

/** The identifier under which the app is registered, its installed version, and its names at the partners. */
export const appIdentity = {
  appid: '__UNI__5D31F0B',
  runtimeVersion: version,
  wechatAppId: setId('WECHAT_APP_ID', 'wx3b7c0fd2a4e69d18'),
  appStoreUrl: set('APP_STORE_URL', 'https://apps.apple.com/app/vexo'),
}

/** The web site that the local service has. */
const localSite = `${globalThis.location?.origin ?? ''}/site/`

/** Addresses of the pages and pictures around the app. */
export const webAddresses = {
  /** The domain of our own site, which links name without a scheme. */
  ownDomain: set('OWN_DOMAIN', 'www.vexo.example'),
  privacyPage: set('PRIVACY_PAGE', `${localSite}privacy.html`),
  /** What the wallet is good for, on our web site. */
  walletPage: set('WALLET_PAGE', `${localSite}wallet.html`),
  userAgreement: set('USER_AGREEMENT', `${localSite}agreement.html`),
  /** Where a browser downloads the app. */
  downloadPage: set('DOWNLOAD_PAGE', 'https://www.vexo.example/download.html'),
  imageHost: set('IMAGE_HOST', '/img/'),
  partnerImageHost: set('PARTNER_IMAGE_HOST', '/img/'),
}

/** The mini programs that the app opens in WeChat. */
export const miniPrograms = {
  mode: set('MODE_PROGRAM', 'gh_3b9e0f5d2c71'),
  goods: set('GOODS_PROGRAM', 'gh_7d2c5e8a0b46'),
}

/** The partner's shop on the web, which logs people in with their access token. */
export const partnerShop = {
  loginPage: set('PARTNER_SHOP_LOGIN', `${localSite}partner/api/login/thirdLogin`),
  appId: '47209561',
}

/** How Alipay is opened to vouch for a person. */
export const alipay = {
  authorisationPage: set('ALIPAY_AUTHORISATION', 'https://openauth.alipay.com/oauth2/publicAppAuthorize.htm'),
  /** The part of Alipay that shows a web page. */
  browserId: set('ALIPAY_BROWSER_ID', '20000067'),
  androidPackage: set('ALIPAY_ANDROID_PACKAGE', 'com.eg.android.AlipayGphone'),
}

/** Who answers questions about the partner's goods. */
export const partnerHotline = set('PARTNER_HOTLINE', '400-800-2027')

/** A picture of the image host. */
export const picture = (path: string) => webAddresses.imageHost + path

/** A picture of the partner's goods: the partner names some by their path only. */
export const partnerPicture = (path: string) =>
  !path || /^(https?:)?\//i.test(path) ? path : `${webAddresses.partnerImageHost}n0/${path}/`
