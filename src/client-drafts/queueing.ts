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
/** Whoever types on does not need every letter to be sent. */
const TYPING_PAUSE = 450

/**
 * Hands over to the outbox what the device has kept for it, in the order in which it was recorded.
 * One after another, also between tabs: else an older text could take the place of a newer one.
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
    // Whoever shows what waits must not take it for sent in between.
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

/** By draft. They end with the person: what they would have queued stays on the device for them. */
const timers = new Map<string, ReturnType<typeof setTimeout>>()

function stopTimer(draftId: string): void {
  clearTimeout(timers.get(draftId))
  timers.delete(draftId)
}

registerIdentityBoundStore('client drafts', () => [...timers.keys()].forEach(stopTimer))

const ignore = (): undefined => undefined

/** For what is typed: once the typing pauses. */
export function queueWritesSoon(owner: OutboxOwner, draftId: string): void {
  stopTimer(draftId)
  const queue = (): void => {
    stopTimer(draftId)
    queueWrites(owner, draftId).catch(ignore) // the outbox has logged it; the next change tries again
  }
  timers.set(draftId, setTimeout(queue, TYPING_PAUSE))
}

/** What an ended tab has left behind. */
export async function queueLeftovers(owner: OutboxOwner): Promise<void> {
  await recoverTyped()
  const copies = await readCopies(owner.authorizationScopeId)
  const left = copies.filter(({ unqueued }) => unqueued.length > 0)
  await Promise.all(left.map(({ draft }) => queueWrites(owner, draft.id)))
}
