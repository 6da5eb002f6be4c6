/*
 * Uploads a file with `XMLHttpRequest`, as a signed form for POST or as the bare body for PUT. The
 * promise settles once, by whichever comes first: the storage's answer, a network error, a
 * cancellation or too long a silence.
 */
import { createUploadCancelledError, StorageError, UPLOAD_NETWORK_ERROR_MESSAGE } from './errors'
import { normalizeUploadMethod, validatePostPolicyFields } from './grants'
import type { UploadToGrantOptions } from './types'

/**
 * Limits the time between two signs of progress, not the whole upload, so a slow but moving one
 * may go on.
 */
const LONGEST_SILENCE = 60_000

function createForm(file: File, fields: Record<string, string>): FormData {
  const form = new FormData()
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  form.append('file', file, file.name) // must be last: the storage ignores fields after the file
  return form
}

function prepare(request: XMLHttpRequest, file: File, options: UploadToGrantOptions) {
  const method = normalizeUploadMethod(options.method)
  const body = method === 'POST' ? createForm(file, validatePostPolicyFields(options)) : file
  request.open(method, options.url)
  // A form gets no header here, because the browser must write its own with the boundary between
  // the parts.
  if (method === 'PUT') request.setRequestHeader('Content-Type', options.contentType)
  return body
}

/** `fetch` doesn't report upload progress. */
export function uploadViaXhr(file: File, options: UploadToGrantOptions): Promise<void> {
  const { signal, onProgress } = options
  return new Promise((resolve, reject) => {
    // A signal that has already aborted fires no further event, so the listener below would never
    // run.
    if (signal?.aborted) return reject(createUploadCancelledError())
    const request = new XMLHttpRequest()
    const body = prepare(request, file, options)
    let silence: ReturnType<typeof setTimeout> | undefined

    const fail = (message: string): void => reject(new Error(message))
    const giveUp = (): void => {
      // Rejects before aborting: the `abort` listener also rejects, and only the first rejection
      // counts. In the other order, silence would look like a cancellation.
      fail(UPLOAD_NETWORK_ERROR_MESSAGE)
      request.abort()
    }
    const cancel = (): void => request.abort()
    const awaitSign = (): void => {
      clearTimeout(silence)
      silence = setTimeout(giveUp, LONGEST_SILENCE)
    }

    request.upload.addEventListener('progress', ({ lengthComputable, loaded, total }) => {
      awaitSign()
      // 512 of 2048 bytes give 25.
      if (lengthComputable) onProgress?.(Math.round((loaded / total) * 100))
    })
    request.addEventListener('load', () => {
      const { status } = request
      if (status >= 200 && status < 300) resolve()
      else reject(new StorageError(status))
    })
    request.addEventListener('error', () => fail(UPLOAD_NETWORK_ERROR_MESSAGE))
    request.addEventListener('abort', () => reject(createUploadCancelledError()))
    // Follows load, error and abort alike, so the timer and the listener on the caller's signal
    // don't outlive the request.
    request.addEventListener('loadend', () => {
      clearTimeout(silence)
      signal?.removeEventListener('abort', cancel)
    })
    signal?.addEventListener('abort', cancel)
    request.send(body)
    // Starts the clock even if no progress event ever comes.
    awaitSign()
  })
}
