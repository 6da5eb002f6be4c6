import { registerIdentityBoundStore } from '@/core/identityChange'
import { inTurn } from '@/core/inTurn'
import {
  dropWrites,
  enqueueOutboxOp,
  requestOutboxSync,
  useStoredWrites,
  type OutboxOwner,
} from '@/core/outbox'
import { runWhenFree } from '@/core/tabLock'

import { changeCopy, readCopies, readCopy } from './deviceCopies'
import { draftIdOfOp } from './offlineWrites'
import { recoverTyped } from './typedChanges'

const LOCK = 'palvano-client-drafts'
/** Typed text is queued after a pause of so many milliseconds, not after each letter. */
const TYPING_PAUSE = 450

/**
 * Moves a draft's `unqueued` writes to the outbox in their order. Runs in one tab at a time: otherwise an
 * older text could replace a newer one.
 */
export const queueWrites = inTurn(async (owner: OutboxOwner, draftId: string): Promise<void> => {
  const scope = owner.authorizationScopeId
  await runWhenFree(LOCK, async () => {
    const { unqueued = [] } = (await readCopy(scope, draftId)) ?? {}
    for (const { makesPointless, ...write } of unqueued) {
      // eslint-disable-next-line no-await-in-loop -- in their order
      if (makesPointless) await dropWrites(scope, makesPointless)
      // eslint-disable-next-line no-await-in-loop
      await enqueueOutboxOp({ ...owner, ...write })
    }
    // Refreshed before the copy is changed: otherwise the draft would be shown as synchronised for a moment.
    const { writes, refresh } = useStoredWrites()
    if (!writes.some((op) => draftIdOfOp(op) === draftId)) await refresh()
    const isQueued = ({ capturedAt }: { capturedAt: string }): boolean =>
      unqueued.some((write) => write.capturedAt === capturedAt)
    await changeCopy(scope, draftId, (copy) => {
      if (!copy || unqueued.length === 0) return copy
      return { ...copy, unqueued: copy.unqueued.filter((write) => !isQueued(write)) }
    })
  })
  void requestOutboxSync()
})

/** Timers by draft. A sign-out stops them; the writes stay on the device for the person's next visit. */
const timers = new Map<string, ReturnType<typeof setTimeout>>()

function stopTimer(draftId: string): void {
  clearTimeout(timers.get(draftId))
  timers.delete(draftId)
}

registerIdentityBoundStore('client drafts', () => [...timers.keys()].forEach(stopTimer))

const ignore = (): undefined => undefined

/** Queues a draft's writes after a pause in typing. */
export function queueWritesSoon(owner: OutboxOwner, draftId: string): void {
  stopTimer(draftId)
  const queue = (): void => {
    stopTimer(draftId)
    queueWrites(owner, draftId).catch(ignore) // the outbox has logged it; the next change tries again
  }
  timers.set(draftId, setTimeout(queue, TYPING_PAUSE))
}

/** Queues writes that a closed tab has left. */
export async function queueLeftovers(owner: OutboxOwner): Promise<void> {
  await recoverTyped()
  const copies = await readCopies(owner.authorizationScopeId)
  const left = copies.filter(({ unqueued }) => unqueued.length > 0)
  await Promise.all(left.map(({ draft }) => queueWrites(owner, draft.id)))
}
