import { wait } from '@/core/timeout'
import {
  isRetryableUploadError,
  uploadToGrant,
  type UploadGrant,
  type UploadInput,
} from '@/core/uploads'

const MOST_ATTEMPTS = 3

export interface UploadWithRetryOptions {
  grant: UploadGrant
  /** Must equal the type in the request for the upload grant. */
  contentType: string
  signal: AbortSignal
  onProgress: (percent: number) => void
}

/** Exponential pause with a random part, so that many devices don't retry at the same moment. */
const waitBefore = (attempt: number): number => 1000 * 2 ** (attempt - 2) + Math.random() * 500

export async function uploadWithRetry(
  file: UploadInput,
  options: UploadWithRetryOptions,
): Promise<void> {
  const { grant, contentType, signal, onProgress } = options
  const { uploadUrl: url, method, fields, key } = grant
  let reason: unknown

  for (let attempt = 1; ; attempt += 1) {
    try {
      return await uploadToGrant(file, {
        url,
        method,
        fields,
        key,
        contentType,
        onProgress,
        signal,
      })
    } catch (error) {
      signal.throwIfAborted()
      reason ??= error // later the storage may refuse the file only because the grant has expired
      if (attempt === MOST_ATTEMPTS || !isRetryableUploadError(error)) throw reason
    }
    await wait(waitBefore(attempt + 1), signal)
    onProgress(0)
  }
}
