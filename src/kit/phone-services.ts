import { net } from './net'

/** The carrier, the bank and the cloud behind the phone's own apps. */
export async function askPhoneService<T>(name: string, body: unknown = {}): Promise<T> {
  const text = await net.send({
    url: `/phone/${name}`,
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  })
  return JSON.parse(text)
}
