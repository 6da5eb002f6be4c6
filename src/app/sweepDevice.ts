import { COPIES_PREFIX } from '@/client-drafts/deviceCopies'
import { keys } from '@/core/keyValues'
import { sweepStoredQueries } from '@/core/queryPersistence'

/** Removes expired data of everybody who ever signed in on this device. */
export async function sweepDevice(): Promise<void> {
  await sweepStoredQueries()
  const stored = await keys().catch(() => [])
  if (!stored.some((key) => key.startsWith(COPIES_PREFIX))) return // only trainers have such data
  const { sweepDraftCopies } = await import('@/client-drafts/sweep')
  await sweepDraftCopies()
}
