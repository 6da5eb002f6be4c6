import { COPIES_PREFIX } from '@/client-drafts/copyKeys'
import { keys } from '@/core/keyValues'
import { deviceValues } from '@/core/webStorage'

/** Keys of drafts contain a version, then the author. A file may be kept before its draft is. */
async function hasDrafts(): Promise<boolean> {
  if (deviceValues.listKeys().some((key) => /:v\d:/.test(key))) return true
  return (await indexedDB.databases()).some(({ name }) => name === 'palvano-upload-contexts')
}

/** Removes expired data of everybody who ever signed in on this device. */
export async function sweepDevice(): Promise<void> {
  try {
    if (await hasDrafts()) await (await import('@/core/sweepDrafts')).sweepDrafts()
    const stored = await keys()
    if (stored.length === 0) return
    await (await import('@/core/sweepStoredQueries')).sweepStoredQueries()
    if (!stored.some((key) => key.startsWith(COPIES_PREFIX))) return // only trainers have such data
    await (await import('@/client-drafts/sweep')).sweepDraftCopies()
  } catch {
    // Without storage or a connection, the next start tries again.
  }
}
