import type { DBSchema, IDBPObjectStore } from 'idb'

import { Connection } from '../connection'
import type { NativeUploadEvent, StagedMediaFile } from '../nativeMedia'
import { requestPersistentStorage } from '../persistentStorage'
import { repeatAfterReturn } from '../visit'

/** Describes a file, so that its upload can continue after the page was closed by the system. */
export interface KeptFile extends StagedMediaFile {
  /** The key of the draft to which the file belongs. */
  place: string
  setNumber?: number
  /** The client to whose record the file belongs; missing for the sender's own. */
  clientId?: string
  keptAt: string
  /** The file's content. Only in browsers; native shells keep it themselves. */
  content?: File
  /** The draft was sent before the file was uploaded. */
  isLate?: true
  /** Why service or storage have refused the file for good. It waits for the user's decision. */
  refusal?: string
  /** Missing until the upload has started. */
  upload?: { id: string; key: string; end?: NativeUploadEvent }
}

interface Schema extends DBSchema {
  uploads: { key: string; value: KeptFile }
}

const files = new Connection<Schema>('palvano-upload-contexts', (database) => {
  database.createObjectStore('uploads', { keyPath: 'stagedId' })
})

/** `commit` ends the transaction even if the page is frozen right after. */
async function inOneStep<Mode extends 'readonly' | 'readwrite', Result>(
  mode: Mode,
  ask: (uploads: IDBPObjectStore<Schema, ['uploads'], 'uploads', Mode>) => Promise<Result>,
): Promise<Result> {
  const transaction = (await files.open()).transaction('uploads', mode)
  const answer = ask(transaction.store)
  transaction.commit()
  const [result] = await Promise.all([answer, transaction.done])
  return result
}

/** The oldest first. */
export const listKeptFiles = async (): Promise<KeptFile[]> =>
  (await inOneStep('readonly', (uploads) => uploads.getAll())).sort((a, b) =>
    a.keptAt.localeCompare(b.keptAt),
  )

export const findKeptFile = (stagedId: string): Promise<KeptFile | undefined> =>
  inOneStep('readonly', (uploads) => uploads.get(stagedId))

export async function keepFile(file: KeptFile): Promise<void> {
  void requestPersistentStorage()
  await inOneStep('readwrite', (uploads) => uploads.put(file))
}

export const forgetFile = (stagedId: string): Promise<KeptFile | undefined> =>
  inOneStep('readwrite', async (uploads) => {
    const [file] = await Promise.all([uploads.get(stagedId), uploads.delete(stagedId)])
    return file
  })

/** Does nothing if the file isn't kept any more. */
const changeKept = (
  isMeant: (file: KeptFile) => boolean,
  change: (file: KeptFile) => Partial<KeptFile>,
): Promise<void> =>
  repeatAfterReturn(async (hold) => {
    // Must be on the disk before the shell is told to forget the upload.
    const transaction = (await files.open()).transaction('uploads', 'readwrite', {
      durability: 'strict',
    })
    hold(transaction)
    const file = (await transaction.store.getAll()).find(isMeant)
    if (file) void transaction.store.put({ ...file, ...change(file) })
    await transaction.done
  })

export const changeFile = (stagedId: string, changes: Partial<KeptFile>): Promise<void> =>
  changeKept(
    (file) => file.stagedId === stagedId,
    () => changes,
  )

export const keepUpload = (stagedId: string, upload: KeptFile['upload']): Promise<void> =>
  changeFile(stagedId, { upload })

export const keepEnd = (end: NativeUploadEvent): Promise<void> =>
  changeKept(
    (file) => file.upload?.id === end.id,
    ({ upload }) => ({ upload: upload && { ...upload, end } }),
  )

export async function forgetFiles(isMeant: (file: KeptFile) => boolean): Promise<void> {
  const meant = (await listKeptFiles()).filter(isMeant)
  await Promise.all(meant.map(({ stagedId }) => forgetFile(stagedId)))
}
