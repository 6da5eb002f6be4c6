import '@/main'
import { watchEffect } from 'vue'

import type { OutboxWrite } from '@/core/outbox'
import { useAuthStore } from '@/identity/authStore'

export type QueuedWrite = Omit<OutboxWrite, 'identityId' | 'authorizationScopeId'>

type Owner = Pick<OutboxWrite, 'identityId' | 'authorizationScopeId'>

/** A session that comes back online belongs to nobody until the server has confirmed it. */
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
      queueMicrotask(() => stop())
    })
  })
}

/** Files that it brings may wait for this one to end. */
const outbox = import('@/core/outbox')

/** What a test does in place of the screens that queue writes. */
const outboxPage = {
  async queue(writes: QueuedWrite[]): Promise<void> {
    const { enqueueOutboxOp, requestOutboxSync } = await outbox
    const owner = await waitForOwner()
    for (const write of writes) await enqueueOutboxOp({ ...owner, ...write })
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
