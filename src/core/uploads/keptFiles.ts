import type { DBSchema, IDBPObjectStore } from 'idb'

import { Connection } from '../connection'
import type { NativeUploadEvent, StagedMediaFile } from '../nativeMedia'
import { repeatAfterReturn } from '../visit'

/** What the page must know of a file to go on with it after the system has ended the page. */
export interface KeptFile extends StagedMediaFile {
  /** The draft that waits for it, named by whoever keeps that. */
  place: string
  setNumber?: number
  /** Whose record it will belong to, if not that of whoever sends it. */
  clientId?: string
  keptAt: string
  /** In a browser, where nobody else has it. */
  content?: File
  /** The draft was sent without it. */
  isLate?: true
  /** None as long as it is not on its way. */
  upload?: { id: string; key: string; end?: NativeUploadEvent }
}

interface Schema extends DBSchema {
  uploads: { key: string; value: KeptFile }
}

const files = new Connection<Schema>('palvano-upload-contexts', (database) => {
  database.createObjectStore('uploads', { keyPath: 'stagedId' })
})

/** Committed with its only requests, a transaction ends also when the page is put aside. */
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
  await inOneStep('readwrite', (uploads) => uploads.put(file))
}

export const forgetFile = (stagedId: string): Promise<KeptFile | undefined> =>
  inOneStep('readwrite', async (uploads) => {
    const [file] = await Promise.all([uploads.get(stagedId), uploads.delete(stagedId)])
    return file
  })

/** Of a file that nobody keeps nothing is written. */
const changeUpload = (
  isMeant: (file: KeptFile) => boolean,
  change: (upload: KeptFile['upload']) => KeptFile['upload'],
): Promise<void> =>
  repeatAfterReturn(async (hold) => {
    // The disk has to have it before the shell forgets it.
    const transaction = (await files.open()).transaction('uploads', 'readwrite', {
      durability: 'strict',
    })
    hold(transaction)
    const file = (await transaction.store.getAll()).find(isMeant)
    if (file) void transaction.store.put({ ...file, upload: change(file.upload) })
    await transaction.done
  })

export const keepUpload = (stagedId: string, upload: KeptFile['upload']): Promise<void> =>
  changeUpload(
    (file) => file.stagedId === stagedId,
    () => upload,
  )

export const keepEnd = (end: NativeUploadEvent): Promise<void> =>
  changeUpload(
    (file) => file.upload?.id === end.id,
    (upload) => upload && { ...upload, end },
  )

export async function forgetFiles(isMeant: (file: KeptFile) => boolean): Promise<void> {
  const meant = (await listKeptFiles()).filter(isMeant)
  await Promise.all(meant.map(({ stagedId }) => forgetFile(stagedId)))
}
