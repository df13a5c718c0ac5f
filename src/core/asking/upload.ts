import { codes } from '@/domain/api-response'
import { phone } from '@/kit'
import { readJson } from '@/kit/query'
import { store } from '@/store'
import { buildRequestHeaders, loseLogin } from './request'

export interface UploadOptions {
  url?: string
  filePath?: string
  fileType?: string
  fileName?: string
  mch_id?: number | string
  /** Hears how much has left the phone, from 0 to 1. */
  onProgress?: (share: number) => void
  /** Ends it: nobody needs it any more. */
  signal?: AbortSignal
}

/** Sends a local file to the servers; `data` of the result is their answer as JSON text, whatever its code. */
export async function upload({
  url = '',
  filePath = '',
  fileName = '',
  mch_id = 0,
  onProgress,
  signal,
}: UploadOptions = {}): Promise<{ data: string }> {
  const headers = await buildRequestHeaders({ url }, 'file')
  const form = { file_path: filePath, file_name: fileName, mch_id: String(mch_id) }
  const data = await phone.files.upload({ url, filePath, name: 'file', headers, form, onProgress, signal })
  const code = readJson(data)?.code
  if (code === codes.loggedOut) loseLogin(headers['X-Access-Token'])
  if (code === codes.phone) store.commit('user/showPhoneModal', true)
  return { data }
}
