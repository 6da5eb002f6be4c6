import { isAbandoned } from '@/core/drafts'
import { getNativeMedia } from '@/core/nativeMedia'
import { runUnlessHeld, runWhenFree } from '@/core/tabLock'
import { isStagedNativeFile, type UploadInput } from '@/core/uploads'
import {
  findKeptFile,
  forgetFile,
  forgetFiles,
  keepFile,
  keepUpload,
  listKeptFiles,
  type KeptFile,
} from '@/core/uploads/keptFiles'
import { receiveNativeUploads, removeNativeUpload, resumeNativeUpload } from '@/core/uploads/native'

import { whenPhotoIsKept } from './restoredPhoto'
import { storeFile, type FileStoring } from './storeFile'

/** Milliseconds until the draft with the file's key is stored on the device. */
const DRAFT_TIME = 1000
const HOUR = 3_600_000
const ORPHAN_HOURS = 48

/** Ids of browser files; files of native shells have an id of their own. */
const namesInBrowser = new WeakMap<File, string>()

export function identifyFile(file: UploadInput): string {
  if (isStagedNativeFile(file)) return file.stagedId
  const name = namesInBrowser.get(file) ?? crypto.randomUUID()
  namesInBrowser.set(file, name)
  return name
}

/** Ids of files that this page knows to be kept on the device. */
const knownIds = new Set<string>()

const lockOf = (file: UploadInput): string => `palvano-upload:${identifyFile(file)}`

export async function isUploadedElsewhere(file: UploadInput): Promise<boolean> {
  const isFree = await runUnlessHeld(lockOf(file), () => Promise.resolve(true))
  return !isFree
}

/** Stores a file on the device, so that it is kept after the page is closed. */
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
  knownIds.add(described.stagedId)
  await forgetFiles(({ keptAt }) => isAbandoned(keptAt)) // old files would fill the storage
}

function toUploadInput({ stagedId, name, size, mimeType: type, content }: KeptFile): UploadInput {
  knownIds.add(stagedId)
  if (!content) return { stagedId, name, size, type, isKept: true }
  namesInBrowser.set(content, stagedId)
  return content
}

/** Files kept on the device for a draft that doesn't contain their storage keys yet. */
export async function restoreStagedFiles(place: string, isStored: (key: string) => boolean) {
  await whenPhotoIsKept()
  const files = (await listKeptFiles()).filter((file) => file.place === place && !file.isLate)
  return files.flatMap((file) => {
    const { stagedId, setNumber, upload } = file
    if (!upload || !isStored(upload.key)) return { file: toUploadInput(file), setNumber, upload }
    void forgetFile(stagedId)
    return []
  })
}

/** Continues an upload started by an earlier page; resolves to the storage key. */
export async function resumeStagedFile(
  file: UploadInput,
  { id, key }: NonNullable<KeptFile['upload']>,
  following: Pick<FileStoring, 'signal' | 'onProgress'>,
): Promise<string> {
  if (isStagedNativeFile(file)) await resumeNativeUpload(file, id, following)
  return key
}

/** Uploads a file whose draft was already sent without it; resolves to the storage key. */
export async function storeLateFile(kept: KeptFile, storing: FileStoring): Promise<string> {
  const file = toUploadInput(kept)
  try {
    if (kept.upload) return await resumeStagedFile(file, kept.upload, storing)
  } catch {
    storing.signal.throwIfAborted()
  }
  const key = await storeFile(file, storing)
  if (!isStagedNativeFile(file)) await keepUpload(kept.stagedId, { id: '', key })
  return key
}

/** Removes the device's copy of an uploaded file, whose key is being added to the draft. */
export async function deliverStagedFile(file: UploadInput): Promise<void> {
  const forget = () => forgetFile(identifyFile(file)).catch(() => undefined)
  // In shells keep the copy until the draft is stored: if the page closes before, the next one still finds
  // the upload. In browsers it would be uploaded again, so remove it at once.
  if (isStagedNativeFile(file)) setTimeout(forget, DRAFT_TIME)
  else await forget()
}

/**
 * Uploads a draft's file in one tab at a time, and removes the device's copy. Resolves to undefined if another
 * tab has uploaded or removed the file meanwhile.
 */
export const uploadInTurn = (
  file: UploadInput,
  upload: () => Promise<string>,
): Promise<string | undefined> =>
  new Promise((resolve, reject) => {
    const uploadUnlessGone = async (): Promise<void> => {
      const stagedId = identifyFile(file)
      if (knownIds.has(stagedId) && !(await findKeptFile(stagedId))) return resolve(undefined)
      resolve(await upload())
      await deliverStagedFile(file) // the next tab must not find it any more
    }
    runWhenFree(lockOf(file), uploadUnlessGone).catch(reject)
  })

/** Removes a discarded file from the device and cancels its upload. */
export async function dropStagedFile(file: UploadInput): Promise<void> {
  const stagedId = identifyFile(file)
  const kept = await forgetFile(stagedId).catch(() => undefined)
  if (!isStagedNativeFile(file)) return
  if (kept?.upload) await removeNativeUpload(kept.upload.id)
  await getNativeMedia()
    .media.release({ stagedId })
    .catch(() => undefined)
}

export async function dropStagedFiles(isMeant: (file: KeptFile) => boolean): Promise<void> {
  const files = (await listKeptFiles()).filter(isMeant)
  await Promise.all(files.map((file) => dropStagedFile(toUploadInput(file))))
}

/** Lets a late file be uploaded anew. */
export async function forgetUpload({ stagedId, upload }: KeptFile): Promise<void> {
  if (upload?.id) await removeNativeUpload(upload.id)
  await keepUpload(stagedId, undefined)
}

/** Receives the results of uploads that ended while the application was closed, and removes old files. */
export async function startStagedFiles(): Promise<void> {
  await receiveNativeUploads()
  await forgetFiles(({ keptAt }) => isAbandoned(keptAt))
  // Files of drafts are no orphans, however old: keep everything newer than the oldest of them.
  const ages = (await listKeptFiles()).map(({ keptAt }) => (Date.now() - Date.parse(keptAt)) / HOUR)
  const olderThanHours = Math.ceil(Math.max(ORPHAN_HOURS, ...ages.map((age) => age + 1)))
  await getNativeMedia().media.cleanupOrphans({ olderThanHours })
}
