import { phone } from '@/kit'

export interface Link {
  url: string
  open_type?: string
}

/** Opens a link as its `open_type` says. Links that a server chose open only known routes: the kit refuses others. */
export function jump({ url, open_type = 'navigate' }: Link): void {
  if (!url && open_type !== 'back') return
  if (open_type === 'navigate') void phone.pages.open(url)
  if (open_type === 'redirect') void phone.pages.redirect(url)
  if (open_type === 'reLaunch') void phone.pages.relaunch(url)
  if (open_type === 'back') phone.pages.back()
}
