import { watchTime } from './net'

interface Upload {
  url: string
  headers: Record<string, string>
  body: FormData
  /** Hears how much has left the phone, from 0 to 1. */
  onProgress?: (share: number) => void
  /** Ends it: nobody needs it any more. */
  signal?: AbortSignal
}

/**
 * Sends what is large, and gives the answer's text: it may take as long as it needs, if only something moves.
 * `fetch` can't tell how far a body has come.
 */
export const upload = ({ url, headers, body, onProgress, signal }: Upload) =>
  new Promise<string>((resolve, reject) => {
    signal?.throwIfAborted()
    const request = new XMLHttpRequest()
    let silence: ReturnType<typeof watchTime> | undefined
    const listen = () => {
      silence?.stop()
      silence = watchTime(() => request.abort())
    }
    request.open('POST', url)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.upload.onprogress = ({ loaded, total }) => {
      listen()
      onProgress?.(total ? loaded / total : 0)
    }
    request.onloadend = () => {
      silence?.stop()
      const { status, responseText, responseURL } = request
      const isFromThere = responseURL === new URL(url, location.href).href
      if (status === 200 && isFromThere) resolve(responseText)
      else reject(new Error(`${status || 'no answer'}`))
    }
    signal?.addEventListener('abort', () => request.abort())
    listen()
    request.send(body)
  })
