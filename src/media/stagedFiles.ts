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
} from '@/core/uploads/native'

export { resumeNativeUpload } from '@/core/uploads/native'

/** Then what the draft on the device has taken over stands there. */
const DRAFT_TIME = 1000
const ORPHAN_HOURS = 48

/** From now on the file outlives its page. */
export function keepStagedFile(
  { stagedId, name, size, type: mimeType }: StagedFile,
  place: string,
  setNumber?: number,
): Promise<void> {
  const keptAt = new Date().toISOString()
  return keepFile({ stagedId, name, size, mimeType, place, setNumber, keptAt })
}

/** The files that a draft waits for, without those that it has already got. */
export async function restoreStagedFiles(place: string, isStored: (key: string) => boolean) {
  const files = await listKeptFiles(place)
  return files.flatMap(({ stagedId, name, size, mimeType: type, setNumber, upload }) => {
    if (!upload || !isStored(upload.key)) {
      return { file: { stagedId, name, size, type, isKept: true }, setNumber, upload }
    }
    void forgetFile(stagedId)
    return []
  })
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
  const { media } = getNativeMedia()
  media.cleanupOrphans({ olderThanHours: ORPHAN_HOURS }).catch(() => undefined)
  await receiveNativeUploads()
  await forgetOldFiles(isAbandoned)
}
