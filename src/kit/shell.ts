/**
 * What a native shell gives the app, and all that its author has to know.
 *
 * A shell opens the app's own address in a web view, with `localStorage`, and with a way to choose files. Before the document's first
 * script it sets `globalThis.vexoPhone` to a `Shell`: plain objects with functions, which run in the document.
 *
 * - What is left out the web view does by itself, or nobody does. What people read then stands beside each part.
 * - Whoever closes a sheet or thinks better of it is told nothing: reject with "cancel" in the `errMsg`, see `Failure`.
 * - An answer counts once, for whoever still waits for it. One that comes late, twice or never stops nobody.
 * - Pictures and films may have an address that begins with "blob:". Only the document can read it, with `fetch`.
 * - Android's back key goes back in the view's history: the app closes what lies over a page, or the page. On the first one it quits.
 */
export interface Shell {
  identity: ShellIdentity
  /** Without it nobody can pay money: "请在vexo购App中付款". */
  cashier?: Cashier
  /** Without them people log in with a code or a password, and who has not proven who they are can't draw: see `identify`. */
  logins?: Partial<Logins>
  /** Without it nobody gets messages while the app is closed. */
  push?: Push
  /** Without it the web view's own way to share is taken, or the link is copied. */
  sharing?: Partial<ShellSharing>
  device?: Partial<ShellDevice>
  files?: Partial<ShellFiles>
}

/** What a promise of the shell rejects with. */
export interface Failure {
  /** With "cancel" in it somebody has closed the sheet. Anything else is a failure. */
  errMsg: string
  /** What people read of a failure, in place of the app's own words. */
  msg?: string
}

/** Which phone this is. */
export interface ShellIdentity {
  platform: 'ios' | 'android'
  deviceBrand: string
  /** The phone's system with its version, "iOS 18.2". */
  system: string
  /** Of the app that the store has installed, "5.1.33". On iPhones an older one than the servers name has to be updated first. */
  version?: string
  /** What the app leaves free for the phone's own strip at the top, and for its gestures at the bottom. In px. */
  statusBarHeight: number
  safeAreaBottom: number
  /** Otherwise the app makes one up, and keeps it in the web view's storage. */
  deviceId?: string
}

/** What is to be paid, as the servers have signed it for the app that takes the money. */
export type Bill =
  | { provider: 'alipay'; orderInfo: string }
  /** The fields that WeChat Pay wants. */
  | { provider: 'wxpay'; orderInfo: Record<string, unknown> }

export interface Cashier {
  /**
   * Opens Alipay or WeChat. Resolves when that app says that it has paid, rejects when it says that it has not: why,
   * people have read there. Neither has to happen: the servers know what was paid, and are asked in any case.
   */
  requestPayment(bill: Bill): Promise<unknown>
}

export interface Logins {
  /** Of the carrier's login. Rejects when the phone has no number to log in with: then people get a code by text message. */
  preLogin(): Promise<void>
  /** Opens the carrier's screen, which looks as `style` says. It stays, and may answer again, until `closeAuthView`. */
  oneTap(style: OneTapStyle, handlers: OneTapHandlers): Promise<void>
  /** May be called when none is open. */
  closeAuthView(): Promise<void>
  /** The phone number behind an authorisation. Any other `code` than 0: there is none. */
  phoneNumber(authorisation: Authorisation): Promise<{ code: number; data?: { phoneNumber: string } }>

  /** Which of these can vouch for a person here. To log in, pages offer WeChat on Android alone, and Apple nowhere yet. */
  providers(): Promise<Provider[]>
  /** Gives WeChat's code for the servers, or Apple's name for the person. */
  authorize(provider: Provider): Promise<string>

  /**
   * Opens Alipay at `url`, where people prove who they are: nobody draws before that. Resolves when they are back, with the code
   * that Alipay brings along on Android; with an empty text where only the servers get it. Rejects when there is no Alipay on the
   * phone: people read that they have to install it. Without this function they read that they need another version of the app.
   */
  identify?(options: { url: string; androidPackage: string }): Promise<string>
}

export type Provider = 'weixin' | 'apple'

export interface OneTapHandlers {
  /** The person has agreed if `errMsg` is "login:ok". Any other one is what they read. */
  success(result: OneTapResult): void
  /** They want to log in with another number (30002) or through WeChat (30008). With any other code they have closed the screen. */
  fail(failure: { code: string | number }): void
}

export interface OneTapResult {
  errMsg: string
  /** Of no use where the person hasn't agreed. */
  authResult: Authorisation
}

/** What the carrier gives for somebody's number. */
export interface Authorisation {
  access_token: string
  openid: string
}

/** How the carrier's screen looks. */
export interface OneTapStyle {
  fullScreen: boolean
  icon: { path: string }
  authButton: {
    title: string
    normalColor: string
    highlightColor: string
    disabledColor: string
    textColor: string
    borderRadius: string
  }
  otherLoginButton: { visible: boolean; title: string; textColor: string; borderRadius: string }
  privacyTerms: {
    defaultCheckBoxState: boolean
    checkBoxSize: number
    textColor: string
    termsColor: string
    prefix: string
    suffix: string
    privacyItems: { title: string; url: string }[]
  }
}

export interface Push {
  /** From now on this phone gets the messages for this person, and nobody else's. Nobody is logged in: the text is empty. */
  bindAlias(userId: string): void
}

export interface ShellSharing {
  /** Lets the person send something to others. */
  share(content: Shared): Promise<void>
  /** Opens a mini program in WeChat. Without it, or when it rejects, people read "当前环境不支持微信操作!". */
  openMiniProgram(program: MiniProgram): Promise<void>
}

export interface Shared {
  title?: string
  imageUrl?: string
  /** Opens it in a browser. */
  href: string
  /** In WeChat it goes out as this program's card; `href` is for those who can't open it. */
  miniProgram?: MiniProgram
}

export interface MiniProgram {
  id: string
  path: string
  /** 0 released, 1 test, 2 preview. */
  type: number
}

/** What a shell may do better than its web view. */
export interface ShellDevice {
  /** `denied` hears that the person doesn't let the app dial. Otherwise the view is sent to "tel:…". */
  call(number: string, denied?: () => void): void
  /** Otherwise people can copy the address. */
  openMap(place: Position & Partial<Place>): void
  /** A place that the person finds on a map; rejects when they choose none. Otherwise they read that there is no map. */
  choosePlace(): Promise<Place>
  /** Where the phone is. Rejects when it doesn't know, or the person doesn't want to tell. */
  position(): Promise<Position>
  copy(text: string): Promise<void>
  /** "none" when offline. */
  networkType(): string
  /** Gives the way to stop listening. */
  onNetworkChange(listener: (connected: boolean) => void): () => void
  /** Otherwise people read where they find them. */
  openNetworkSettings(): Promise<void>
  /** How the app was opened this time. */
  launch(): Launch
  /** The person brings the app back to the foreground, perhaps out of another app. Gives the way to stop listening. */
  onForeground(listener: (launch: Launch) => void): () => void
  /** Some phones want people to agree to an app's privacy contract before it learns anything of them. */
  wantsConsent(): boolean
  /** Opens the app's own page there. Otherwise the view is sent to the address. */
  openStore(url: string): Promise<void>
  /** Closes the app, on its first page or when it is too old. Without it the old one stays behind the store, and asks again. */
  quit(): void
}

export interface Launch {
  /** How long the person was away, in ms, where the app was open before. */
  away?: number
  scene?: number
  /** Of the link that has opened the app. */
  query: Record<string, string>
  /** "success": another app says that it was paid there. */
  referrerInfo?: { extraData?: { status?: string } }
}

export interface Position {
  latitude: number
  longitude: number
}

export interface Place extends Position {
  name: string
  address: string
}

export interface ShellFiles {
  /** Addresses of pictures from the album, or of one that the camera takes; the document has to be able to read them. */
  chooseImage(options?: { count?: number; camera?: boolean }): Promise<string[]>
  saveToAlbum(paths: string[], kind: 'image' | 'video'): Promise<void>
}

export const shell = (globalThis as { vexoPhone?: Shell }).vexoPhone
