import { delMany } from '@/core/keyValues'
import { getAllOps } from '@/core/outbox'
import { KEPT_FOR } from '@/core/queryPersistence'

import { COPIES_PREFIX, copyKeyOf, scopeOfKey } from './copyKeys'
import { changeCopy, readUnder } from './deviceCopies'
import { draftIdOfOp } from './offlineWrites'

/**
 * Drafts contain health data, so copies without unsent changes are deleted after a week: those of all
 * trainers who ever signed in on this device.
 */
export async function sweepDraftCopies(): Promise<void> {
  const ops = await getAllOps()
  const waiting = new Set(
    ops.map((op) => copyKeyOf(op.authorizationScopeId, draftIdOfOp(op) ?? '')),
  )
  const stored = await readUnder(COPIES_PREFIX)
  await delMany(stored.flatMap(([key, copy]) => (copy ? [] : key)))
  const old = stored.flatMap(([key, copy]) => {
    const isKept =
      !copy ||
      copy.unqueued.length > 0 ||
      waiting.has(key) ||
      Date.now() - copy.changedAt < KEPT_FOR
    return isKept ? [] : { key, old: copy }
  })
  await Promise.all(
    old.map(({ key, old: { draft, revision } }) =>
      changeCopy(scopeOfKey(key), draft.id, (copy) =>
        copy?.revision === revision ? undefined : copy,
      ),
    ),
  )
}
