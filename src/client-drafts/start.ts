import { watch } from 'vue'

import { onDelivery, type OutboxOp } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'
import { useWriteOwner } from '@/identity/writeOwner'

import { changeCopy } from './deviceCopies'
import { draftIdOfOp } from './offlineWrites'
import { queueLeftovers } from './queueing'

/** After a delivery, answers to earlier requests are outdated, so `changedAt` is renewed. */
async function noteDelivery(op: OutboxOp): Promise<void> {
  const draftId = draftIdOfOp(op)
  if (!draftId) return
  await changeCopy(
    op.authorizationScopeId,
    draftId,
    (copy) => copy && { ...copy, changedAt: Math.max(Date.now(), copy.changedAt + 1) },
  )
}

const ignore = (): undefined => undefined

/** Queues changes left by closed tabs, and notes when a change was delivered. */
export function startDraftSync(): void {
  const auth = useAuthStore()
  const findOwner = useWriteOwner()
  // Storage failures are ignored: then there are no copies to update.
  onDelivery(({ op }, isFromHere) => void (isFromHere && noteDelivery(op).catch(ignore)))
  watch(
    () => auth.user && auth.durableAuthorizationScopeId,
    (scope) => void (scope && queueLeftovers(findOwner()).catch(ignore)),
    { immediate: true },
  )
}
