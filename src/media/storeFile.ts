/*
 * Gets a grant for one file, then sends the file under it; the caller decides where grants come
 * from and owns the signal.
 */
import {
  assertFormGrant,
  mimeBaseType,
  type UploadGrant,
  type UploadGrantRequest,
  type UploadInput,
} from '@/core/uploads'

import { uploadWithRetry } from './uploadWithRetry'

export interface FileStoring {
  requestGrant: (file: UploadGrantRequest) => Promise<UploadGrant>
  signal: AbortSignal
  onProgress?: (percent: number) => void
}

/** Uploads a file to the object storage and resolves to its key. */
export async function storeFile(
  file: UploadInput,
  { requestGrant, signal, onProgress = () => undefined }: FileStoring,
): Promise<string> {
  const contentType = mimeBaseType(file.type)
  const grant = await requestGrant({ fileName: file.name, contentType, sizeBytes: file.size })
  // The grant request isn't given the signal, so an abort during it takes effect here, before the
  // file is sent.
  signal.throwIfAborted()
  assertFormGrant(grant)
  await uploadWithRetry(file, { grant, contentType, signal, onProgress })
  signal.throwIfAborted()
  return grant.key
}
