import type { Router } from 'vue-router'

import { registerIdentityBoundStore } from '@/core/identityChange'
import { toast } from '@/ui/toast'

import type { PushPayload } from './foregroundPush'
import { resolvePushRoute } from './pushRoute'
import { isRestTimerPush, revisionOf, type PushData } from './worker/push'

/** Long enough to read it and to go there. */
const DURATION = 10_000

/** Two check-ins come under the same title: each push is a message of its own. */
const shownIds = new Set<string>()
registerIdentityBoundStore('shown pushes', () => {
  for (const id of shownIds) toast.dismiss(id)
  shownIds.clear()
})

/** What the rest timer is told of a push; it answers by setting `delivery`. */
export interface RestTimerCompletedDetail {
  timerId: string
  revision?: number
  /** Whether people have heard of it on this page. */
  delivery?: Promise<boolean>
}

async function tellRestTimer(data: PushData): Promise<boolean> {
  const detail: RestTimerCompletedDetail = {
    timerId: data.timerId ?? '',
    revision: revisionOf(data) || undefined,
  }
  window.dispatchEvent(new CustomEvent('palvano:rest-timer-completed', { detail }))
  return (await detail.delivery) ?? false
}

/** Answers whether people have been told of it on this page. */
export async function showForegroundPush(
  router: Router,
  { title, body, data }: PushPayload,
): Promise<boolean> {
  if (isRestTimerPush(data)) return tellRestTimer(data)
  if (document.visibilityState !== 'visible') return false // they have just turned away
  const route = resolvePushRoute(data)
  const isThere = router.currentRoute.value.fullPath === route
  const id = data.notificationId ?? crypto.randomUUID()
  shownIds.add(id)
  toast.info(title || 'Уведомление', {
    id,
    description: body,
    duration: DURATION,
    action: isThere ? undefined : { label: 'Открыть', onClick: () => void router.push(route) },
  })
  return true
}
