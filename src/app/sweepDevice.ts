import { COPIES_PREFIX } from '@/client-drafts/copyKeys'
import { keys } from '@/core/keyValues'

/** Removes expired data of everybody who ever signed in on this device. */
export async function sweepDevice(): Promise<void> {
  try {
    const stored = await keys()
    if (stored.length === 0) return
    await (await import('@/core/sweepStoredQueries')).sweepStoredQueries()
    if (!stored.some((key) => key.startsWith(COPIES_PREFIX))) return // only trainers have such data
    await (await import('@/client-drafts/sweep')).sweepDraftCopies()
  } catch {
    // Without storage or a connection, the next start tries again.
  }
}
