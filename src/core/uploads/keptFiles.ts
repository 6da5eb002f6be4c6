import { openDB, type DBSchema, type IDBPDatabase } from 'idb'

import type { NativeUploadEvent, StagedMediaFile } from '../nativeMedia'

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

let kept: Promise<IDBPDatabase<Schema>> | undefined

/** The next access opens a new connection. */
function drop(connection: Promise<IDBPDatabase<Schema>>): void {
  if (kept === connection) kept = undefined
  connection.then(
    (database) => database.close(),
    () => undefined, // it was never open
  )
}

function connect(): Promise<IDBPDatabase<Schema>> {
  if (kept) return kept
  const opened = openDB<Schema>('palvano-upload-contexts', 1, {
    upgrade: (database) => void database.createObjectStore('uploads', { keyPath: 'stagedId' }),
    blocking: () => drop(opened),
    terminated: () => drop(opened),
  })
  kept = opened
  opened.catch(() => drop(opened))
  return opened
}

/** The oldest first. */
export const listKeptFiles = async (): Promise<KeptFile[]> =>
  (await (await connect()).getAll('uploads')).sort((a, b) => a.keptAt.localeCompare(b.keptAt))

export const findKeptFile = async (stagedId: string): Promise<KeptFile | undefined> =>
  (await connect()).get('uploads', stagedId)

export async function keepFile(file: KeptFile): Promise<void> {
  await (await connect()).put('uploads', file)
}

export async function forgetFile(stagedId: string): Promise<KeptFile | undefined> {
  const transaction = (await connect()).transaction('uploads', 'readwrite')
  const file = await transaction.store.get(stagedId)
  await Promise.all([transaction.store.delete(stagedId), transaction.done])
  return file
}

/** Of a file that nobody keeps nothing is written. */
async function changeUpload(
  isMeant: (file: KeptFile) => boolean,
  change: (upload: KeptFile['upload']) => KeptFile['upload'],
): Promise<void> {
  // The disk has to have it before the shell forgets it.
  const transaction = (await connect()).transaction('uploads', 'readwrite', {
    durability: 'strict',
  })
  const file = (await transaction.store.getAll()).find(isMeant)
  if (file) void transaction.store.put({ ...file, upload: change(file.upload) })
  await transaction.done
}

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
