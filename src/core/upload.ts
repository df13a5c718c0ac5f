import { phone } from '@/kit'
import { buildRequestHeaders } from './request'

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
  return { data: await phone.files.upload({ url, filePath, name: 'file', headers, form, onProgress, signal }) }
}
