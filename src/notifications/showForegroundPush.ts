import type { Router } from 'vue-router'

import { registerIdentityBoundStore } from '@/core/identityChange'
import { toast } from '@/ui/toast'

import type { PushPayload } from './foregroundPush'
import { resolvePushRoute } from './pushRoute'
import { isRestTimerPush, revisionOf, type PushData } from './worker/push'

/** Milliseconds, long enough to read the message and press its button. */
const DURATION = 10_000

/** Ids of shown pushes. Different pushes may have the same text, so texts can't identify them. */
const shownIds = new Set<string>()
registerIdentityBoundStore('shown pushes', () => {
  for (const id of shownIds) toast.dismiss(id)
  shownIds.clear()
})

/** The event with which a push is offered to the rest timer; it answers by setting `delivery`. */
export interface RestTimerCompletedDetail {
  timerId: string
  revision?: number
  /** Resolves to true if the timer has signalled the end on this page. */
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

/** Resolves to true if the push was shown on this page. */
export async function showForegroundPush(
  router: Router,
  { title, body, data }: PushPayload,
): Promise<boolean> {
  if (isRestTimerPush(data)) return tellRestTimer(data)
  if (document.visibilityState !== 'visible') return false // hidden meanwhile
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
