import { watch } from 'vue'

import { onDelivery, type OutboxOp } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'
import { useWriteOwner } from '@/identity/writeOwner'

import { changeCopy } from './deviceCopies'
import { draftIdOfOp } from './offlineWrites'
import { queueLeftovers } from './queueing'

/** What the service was asked before this arrived is old. */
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

/** For as long as the page is open, behind whatever it shows. */
export function startDraftSync(): void {
  const auth = useAuthStore()
  const findOwner = useWriteOwner()
  // Where the device keeps nothing, there is nothing to note and nothing left.
  onDelivery(({ op }, isFromHere) => void (isFromHere && noteDelivery(op).catch(ignore)))
  watch(
    () => auth.user && auth.durableAuthorizationScopeId,
    (scope) => void (scope && queueLeftovers(findOwner()).catch(ignore)),
    { immediate: true },
  )
}
