import { phone } from '@/kit'

/** Puts a text where the person can paste it from, and says so. */
export async function copyText(text: number | string): Promise<void> {
  await phone.device.copy(String(text))
  phone.feedback.showToast({ title: '复制成功' })
}
