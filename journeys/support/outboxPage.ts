/*
 * Starts the application by importing its main module, and puts two functions on `window` that
 * queue writes and read their statuses. Both wait until the store knows the user and the scope,
 * because each write is saved under these and the statuses are looked up by scope.
 */
import '@/main'
import { watchEffect } from 'vue'

import type { OutboxWrite } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'

export type QueuedWrite = Omit<OutboxWrite, 'identityId' | 'authorizationScopeId'>

type Owner = Pick<OutboxWrite, 'identityId' | 'authorizationScopeId'>

/** Waits until the service has confirmed who is signed in. */
function waitForOwner(): Promise<Owner> {
  const auth = useAuthStore()
  const readOwner = (): Owner | null => {
    const { user, durableAuthorizationScopeId: authorizationScopeId } = auth
    return user && authorizationScopeId
      ? { identityId: user.identityId, authorizationScopeId }
      : null
  }
  return new Promise((resolve) => {
    const stop = watchEffect(() => {
      const owner = readOwner()
      if (!owner) return
      resolve(owner)
      // The effect runs at once, so with an owner already known, `stop` isn't assigned yet. The
      // microtask puts the call off until it is.
      queueMicrotask(() => stop())
    })
  })
}

/** Imported dynamically, since its chunks may wait for this module to finish. */
const outbox = import('@/core/outbox')

/** Functions by which tests queue writes without screens. */
const outboxPage = {
  async queue(writes: QueuedWrite[]): Promise<void> {
    const { enqueueOutboxOp, requestOutboxSync } = await outbox
    const owner = await waitForOwner()
    // One at a time, so the writes enter the outbox in the order of the array.
    for (const write of writes) await enqueueOutboxOp({ ...owner, ...write })
    // Not awaited, so `queue` resolves without waiting for the delivery.
    void requestOutboxSync()
  },
  async readStatuses(): Promise<string[]> {
    const { getOpsForScope } = await outbox
    const ops = await getOpsForScope((await waitForOwner()).authorizationScopeId)
    return ops.map(({ status, path, lastError }) => [status, path, lastError].join(' '))
  },
}

declare global {
  interface Window {
    outboxPage: typeof outboxPage
  }
}

window.outboxPage = outboxPage
