import { problem, type ApiContext } from '../api/http'
import { signedInAccount } from '../api/people'
import { table, type Row } from '../store'
import { findFile } from './files'
import type { UploadCategory } from './rules'

/** A granted upload. Its id is the storage key. */
export interface Upload extends Row {
  accountId: string
  category: UploadCategory
  /** The client to whose records the file belongs; null for the trainer's own. */
  clientId: string | null
}

export const uploads = table<Upload>('uploads')

interface Purpose {
  categories: readonly UploadCategory[]
  clientId?: string | null
  /** Keys that the record holds already. */
  former?: readonly (string | null | undefined)[]
}

/** Records can only refer to files that the caller has uploaded for them. */
export function checkFiles(
  context: ApiContext,
  keys: readonly (string | null)[],
  { categories, clientId = null, former = [] }: Purpose,
): void {
  const { id: accountId } = signedInAccount(context)
  for (const key of keys) {
    if (key === null || former.includes(key)) continue
    const upload = uploads.get(key)
    const isMeant =
      upload?.accountId === accountId &&
      upload.clientId === clientId &&
      categories.includes(upload.category)
    if (!isMeant || !findFile(key)) throw problem(400, { detail: 'Сначала загрузите файл' })
  }
}
