import type { Cashier } from './cashier'
import { mayNeed } from './code'
import type { Place } from './device'
import type { Logins } from './logins'
import { onDemand } from './on-demand'
import type { OtherApps } from './other-apps'
import { askPhoneService } from './phone-services'
import { askPhone } from './phone-sheet'
import type { Sharing } from './sharing'

const device: OtherApps['device'] = {
  async call(number, denied) {
    const choice = await askPhone({
      app: '电话',
      title: `呼叫 ${number}`,
      choices: [
        { label: '呼叫', value: 'call', kind: 'main' },
        { label: '取消', value: 'cancel' },
        ...(denied ? [{ label: '不允许拨号', value: 'denied', kind: 'quiet' } as const] : []),
      ],
    })
    if (choice === 'denied') denied?.()
  },
  openMap: ({ latitude, longitude, name, address }) =>
    void askPhone({
      app: '地图',
      title: name || '位置',
      lines: [address ?? '', `${latitude}, ${longitude}`],
      choices: [{ label: '关闭', value: 'close' }],
    }),
  async choosePlace() {
    const places = await askPhoneService<Place[]>('places')
    const choice = await askPhone({
      app: '地图',
      title: '选择位置',
      choices: [...places.map(({ name }, index) => ({ label: name, value: String(index) })), { label: '取消', value: 'cancel' }],
    })
    return places[Number(choice)] ?? Promise.reject({ errMsg: 'chooseLocation:fail cancel' })
  },
  async openStore(url) {
    await askPhone({
      app: 'App Store',
      title: '打开 App Store',
      lines: [url],
      choices: [{ label: '完成', value: 'done', kind: 'main' }],
    })
  },
}

/** Sheets in which the person decides what another app does. */
export function drawnApps(): OtherApps {
  mayNeed(() => import('./PhoneSheet.vue'))
  return {
    cashier: onDemand<Cashier>(async () => (await import('./cashier')).cashier, { requestPayment: true }),
    logins: onDemand<Logins>(async () => (await import('./logins')).logins, {
      preLogin: true,
      oneTap: true,
      closeAuthView: true,
      phoneNumber: true,
      providers: true,
      authorize: true,
      identify: true,
    }),
    sharing: onDemand<Sharing>(async () => (await import('./sharing')).sharing, { services: true, share: true }),
    device,
  }
}
