/*
 * Turns each action into a question on the phone's sheet, where no real app opens; the answer
 * matters only for a refused call and for the chosen place.
 */
import { askPhoneService } from './phone-services'
import { askPhone } from './phone-sheet'
import type { Place, Position } from './shell'

/** The dialler, the map and the store of a drawn phone. */
export const device = {
  async call(number: string, denied?: () => void) {
    const choice = await askPhone({
      app: '电话',
      title: `呼叫 ${number}`,
      choices: [
        { label: '呼叫', value: 'call', kind: 'main' },
        { label: '取消', value: 'cancel' },
        ...(denied ? [{ label: '不允许拨号', value: 'denied', kind: 'quiet' } as const] : []),
      ],
    })
    // Calling and cancelling end alike; only a refusal is told, and it can be chosen only when the
    // caller passed `denied`.
    if (choice === 'denied') denied?.()
  },
  async openMap({ latitude, longitude, name, address }: Position & Partial<Place>) {
    await askPhone({
      app: '地图',
      title: name || '位置',
      lines: [address ?? '', `${latitude}, ${longitude}`],
      choices: [{ label: '关闭', value: 'close' }],
    })
  },
  async choosePlace(): Promise<Place> {
    const places = await askPhoneService<Place[]>('places')
    const choice = await askPhone({
      app: '地图',
      title: '选择位置',
      choices: [...places.map(({ name }, index) => ({ label: name, value: String(index) })), { label: '取消', value: 'cancel' }],
    })
    // Choices carry the index as text: '1' gives the second place, while 'cancel' becomes NaN,
    // finds nothing and rejects.
    return places[Number(choice)] ?? Promise.reject({ errMsg: 'chooseLocation:fail cancel' })
  },
  async openStore(url: string) {
    await askPhone({
      app: 'App Store',
      title: '打开 App Store',
      lines: [url],
      choices: [{ label: '完成', value: 'done', kind: 'main' }],
    })
  },
}
