import { getNativeMedia, type NativeUploadEvent } from '../../nativeMedia'
import { createUploadCancelledError, StorageError, UPLOAD_NETWORK_ERROR_MESSAGE } from '../errors'
import { normalizeUploadMethod, validatePostPolicyFields } from '../grants'
import { keepUpload } from '../keptFiles'
import type { StagedFile, UploadToGrantOptions } from '../types'
import { receiveNativeUploads, repeatEnd, subscribeUpload } from './events'

const LONGEST_SILENCE = 120_000
/** A timer that is late by more milliseconds than this was suspended together with the application. */
const SLACK = 5000
const NOTIFICATION_TITLE = 'Загрузка файла в Palvano'

export function toNativeUploadError({ payload }: NativeUploadEvent): Error {
  switch (payload?.kind) {
    case 'network':
      return new Error(UPLOAD_NETWORK_ERROR_MESSAGE)
    case 'server':
      return new StorageError(payload.statusCode ?? 0)
    case 'cancelled':
      return createUploadCancelledError()
    default:
      return new Error('Не удалось загрузить файл')
  }
}

/** Errors are ignored: the upload may be gone already. */
export async function removeNativeUpload(id: string): Promise<void> {
  await getNativeMedia()
    .uploader.removeUpload({ id })
    .catch(() => undefined)
}

type Following = Pick<UploadToGrantOptions, 'signal' | 'onProgress'>

/** Resolves to the upload's final event. Rejects when the signal aborts or no event comes for too long. */
function awaitEnd(
  id: string,
  { signal, onProgress }: Following,
  begin: () => Promise<unknown>,
): Promise<NativeUploadEvent> {
  return new Promise((resolve, reject) => {
    if (signal?.aborted) return reject(createUploadCancelledError())
    let silence: ReturnType<typeof setTimeout> | undefined

    const awaitSign = (): void => {
      clearTimeout(silence)
      const since = Date.now()
      silence = setTimeout(() => {
        const hasSlept = Date.now() - since > LONGEST_SILENCE + SLACK
        if (document.hidden || hasSlept) awaitSign()
        else stop(() => reject(new Error(UPLOAD_NETWORK_ERROR_MESSAGE)))
      }, LONGEST_SILENCE)
    }
    const unsubscribe = subscribeUpload(id, (event) => {
      if (event.name !== 'uploading') return stop(() => resolve(event))
      awaitSign()
      onProgress?.(Math.round(event.payload?.percent ?? 0))
    })
    const cancel = (): void => stop(() => reject(createUploadCancelledError()))
    function stop(settle: () => void): void {
      clearTimeout(silence)
      unsubscribe()
      signal?.removeEventListener('abort', cancel)
      settle()
    }

    signal?.addEventListener('abort', cancel)
    awaitSign()
    begin().catch((error) => stop(() => reject(error)))
  })
}

async function follow(
  file: StagedFile,
  id: string,
  following: Following,
  begin: () => Promise<unknown>,
): Promise<void> {
  let beginning: Promise<unknown> | undefined

  async function giveUp(reason: unknown): Promise<never> {
    // Uploads of a draft's files continue after the page is left.
    if (beginning && following.signal?.aborted && file.isKept) throw reason
    if (beginning) void removeNativeUpload(id)
    // If the upload starts only now, after it was cancelled, it has to be removed again.
    beginning?.then(
      () => removeNativeUpload(id),
      () => undefined,
    )
    await keepUpload(file.stagedId, undefined)
    throw reason
  }

  const end = await awaitEnd(id, following, () => (beginning = begin())).catch(giveUp)
  if (end.name === 'completed') return
  await keepUpload(file.stagedId, undefined)
  throw toNativeUploadError(end)
}

function prepareUpload(id: string, file: StagedFile, options: UploadToGrantOptions) {
  const { uploader } = getNativeMedia()
  const { url, contentType: mimeType } = options
  const upload = { id, stagedId: file.stagedId, mimeType, notificationTitle: NOTIFICATION_TITLE }
  if (normalizeUploadMethod(options.method) === 'POST') {
    const fields = validatePostPolicyFields(options)
    return () => uploader.uploadMultipart({ ...upload, url, fieldName: 'file', fields })
  }
  const headers = { 'Content-Type': mimeType }
  return () => uploader.startUpload({ ...upload, serverUrl: url, method: 'PUT', headers })
}

/** The shell uploads the file, even while the application is closed. */
export async function uploadViaNativePlugin(
  file: StagedFile,
  options: UploadToGrantOptions,
): Promise<void> {
  const id = crypto.randomUUID()
  const start = prepareUpload(id, file, options)
  await receiveNativeUploads()
  await keepUpload(file.stagedId, { id, key: options.key }) // stored before the first event can arrive
  await follow(file, id, options, start)
}

/** Follows an upload started by an earlier page. It may have ended already. */
export const resumeNativeUpload = (
  file: StagedFile,
  id: string,
  following: Following,
): Promise<void> =>
  follow(file, id, following, async () => {
    await receiveNativeUploads()
    await repeatEnd(file.stagedId)
  })
