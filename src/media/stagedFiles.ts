import { isAbandoned } from '@/core/drafts'
import { getNativeMedia } from '@/core/nativeMedia'
import { isStagedNativeFile, type UploadInput } from '@/core/uploads'
import {
  forgetFile,
  forgetFiles,
  keepFile,
  listKeptFiles,
  type KeptFile,
} from '@/core/uploads/keptFiles'
import { receiveNativeUploads, removeNativeUpload, resumeNativeUpload } from '@/core/uploads/native'

import { storeFile, type FileStoring } from './storeFile'

/** Then what the draft on the device has taken over stands there. */
const DRAFT_TIME = 1000
const HOUR = 3_600_000
const ORPHAN_HOURS = 48

/** A shell names its files. */
const namesInBrowser = new WeakMap<File, string>()

export function identifyFile(file: UploadInput): string {
  if (isStagedNativeFile(file)) return file.stagedId
  const name = namesInBrowser.get(file) ?? crypto.randomUUID()
  namesInBrowser.set(file, name)
  return name
}

/** From now on the file outlives its page. */
export async function keepStagedFile(
  file: UploadInput,
  place: string,
  { setNumber, clientId }: Pick<KeptFile, 'setNumber' | 'clientId'>,
): Promise<void> {
  const { name, size, type: mimeType } = file
  const described = { stagedId: identifyFile(file), name, size, mimeType }
  const keptAt = new Date().toISOString()
  const content = isStagedNativeFile(file) ? undefined : file
  await keepFile({ ...described, place, setNumber, clientId, keptAt, content })
  await forgetFiles(({ keptAt }) => isAbandoned(keptAt)) // they are large
}

function toUploadInput({ stagedId, name, size, mimeType: type, content }: KeptFile): UploadInput {
  if (!content) return { stagedId, name, size, type, isKept: true }
  namesInBrowser.set(content, stagedId)
  return content
}

/** The files that a draft waits for, without those that it has already got. */
export async function restoreStagedFiles(place: string, isStored: (key: string) => boolean) {
  const files = (await listKeptFiles()).filter((file) => file.place === place && !file.isLate)
  return files.flatMap((file) => {
    const { stagedId, setNumber, upload } = file
    if (!upload || !isStored(upload.key)) return { file: toUploadInput(file), setNumber, upload }
    void forgetFile(stagedId)
    return []
  })
}

/** Follows what an earlier page has begun to send; gives the key of the stored file. */
export async function resumeStagedFile(
  file: UploadInput,
  { id, key }: NonNullable<KeptFile['upload']>,
  following: Pick<FileStoring, 'signal' | 'onProgress'>,
): Promise<string> {
  if (isStagedNativeFile(file)) await resumeNativeUpload(file, id, following)
  return key
}

/** Its draft was sent without it: it goes on by itself. */
export async function storeLateFile(kept: KeptFile, storing: FileStoring): Promise<string> {
  const file = toUploadInput(kept)
  try {
    if (kept.upload) return await resumeStagedFile(file, kept.upload, storing)
  } catch {
    storing.signal.throwIfAborted()
  }
  const key = await storeFile(file, storing)
  if (!isStagedNativeFile(file)) await keepFile({ ...kept, upload: { id: '', key } })
  return key
}

/** It is stored, and about to be part of its draft. */
export function deliverStagedFile(file: UploadInput): void {
  const forget = () => void forgetFile(identifyFile(file)).catch(() => undefined)
  // A shell tells again what was stored, a browser would send it again.
  if (isStagedNativeFile(file)) setTimeout(forget, DRAFT_TIME)
  else forget()
}

/** Nobody wants it any more. */
export async function dropStagedFile(file: UploadInput): Promise<void> {
  const stagedId = identifyFile(file)
  const kept = await forgetFile(stagedId).catch(() => undefined)
  if (!isStagedNativeFile(file)) return
  if (kept?.upload) await removeNativeUpload(kept.upload.id)
  await getNativeMedia()
    .media.release({ stagedId })
    .catch(() => undefined)
}

/** Hears of what has ended while the application was closed. */
export async function startStagedFiles(): Promise<void> {
  await receiveNativeUploads()
  await forgetFiles(({ keptAt }) => isAbandoned(keptAt))
  // Whatever a draft still waits for is no orphan, however long nobody had a connection.
  const ages = (await listKeptFiles()).map(({ keptAt }) => (Date.now() - Date.parse(keptAt)) / HOUR)
  const olderThanHours = Math.ceil(Math.max(ORPHAN_HOURS, ...ages.map((age) => age + 1)))
  await getNativeMedia().media.cleanupOrphans({ olderThanHours })
}
