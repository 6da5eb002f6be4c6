import { isAbandoned } from '@/core/drafts'
import { getNativeMedia } from '@/core/nativeMedia'
import type { StagedFile } from '@/core/uploads'
import {
  forgetFile,
  forgetOldFiles,
  keepFile,
  listKeptFiles,
  receiveNativeUploads,
  removeNativeUpload,
  resumeNativeUpload,
  type KeptFile,
} from '@/core/uploads/native'

import { storeFile, type FileStoring } from './storeFile'

export { resumeNativeUpload }

/** Then what the draft on the device has taken over stands there. */
const DRAFT_TIME = 1000
const HOUR = 3_600_000
const ORPHAN_HOURS = 48

/** From now on the file outlives its page. */
export function keepStagedFile(
  { stagedId, name, size, type: mimeType }: StagedFile,
  place: string,
  { setNumber, clientId }: Pick<KeptFile, 'setNumber' | 'clientId'>,
): Promise<void> {
  const keptAt = new Date().toISOString()
  return keepFile({ stagedId, name, size, mimeType, place, setNumber, clientId, keptAt })
}

const toStagedFile = ({ stagedId, name, size, mimeType: type }: KeptFile): StagedFile => ({
  stagedId,
  name,
  size,
  type,
  isKept: true,
})

/** The files that a draft waits for, without those that it has already got. */
export async function restoreStagedFiles(place: string, isStored: (key: string) => boolean) {
  const files = (await listKeptFiles()).filter((file) => file.place === place && !file.isLate)
  return files.flatMap((file) => {
    const { stagedId, setNumber, upload } = file
    if (!upload || !isStored(upload.key)) return { file: toStagedFile(file), setNumber, upload }
    void forgetFile(stagedId)
    return []
  })
}

/** Its draft was sent without it: it goes on by itself. Gives the key of the stored file. */
export async function storeLateFile(kept: KeptFile, storing: FileStoring): Promise<string> {
  const { upload } = kept
  const file = toStagedFile(kept)
  if (upload) {
    const following = resumeNativeUpload(file, upload.id, storing)
    if (await following.then(() => true).catch(() => false)) return upload.key
  }
  storing.signal.throwIfAborted()
  return storeFile(file, storing)
}

/** It is stored, and about to be part of its draft. */
export function deliverStagedFile({ stagedId }: StagedFile): void {
  setTimeout(() => void forgetFile(stagedId).catch(() => undefined), DRAFT_TIME)
}

/** Nobody wants it any more. */
export async function dropStagedFile({ stagedId }: StagedFile): Promise<void> {
  const file = await forgetFile(stagedId).catch(() => undefined)
  if (file?.upload) await removeNativeUpload(file.upload.id)
  await getNativeMedia()
    .media.release({ stagedId })
    .catch(() => undefined)
}

/** Hears of what has ended while the application was closed. */
export async function startStagedFiles(): Promise<void> {
  await receiveNativeUploads()
  await forgetOldFiles(isAbandoned)
  // Whatever a draft still waits for is no orphan, however long nobody had a connection.
  const ages = (await listKeptFiles()).map(({ keptAt }) => (Date.now() - Date.parse(keptAt)) / HOUR)
  const olderThanHours = Math.ceil(Math.max(ORPHAN_HOURS, ...ages.map((age) => age + 1)))
  await getNativeMedia().media.cleanupOrphans({ olderThanHours })
}
