/*
 * Handles pushes inside a native shell, both tapped notifications and pushes that arrive while the
 * application runs. A watcher waits until a person is signed in and a tap is held, then takes the
 * tap, refreshes the queries it concerns and opens its page. Arriving pushes refresh in the same
 * way and are then shown in the page. The watcher runs at once, so it also finds a tap that was
 * captured before this start.
 */
import type { QueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'
import type { Router } from 'vue-router'

import { getNativePush, type NativePush } from '@/core/nativePush'
import { isAndroid } from '@/core/platform'
import { useAuthStore } from '@/identity/authStore'
import { findPushRegistration } from '@/push/registration'

import { followPush } from './followPush'
import { isForClient, resolvePushRoute } from './pushRoute'
import { hasPushTap, takePushTap } from './pushTaps'
import { showForegroundPush } from './showForegroundPush'
import { isRestTimerPush, readPushData, type PushData } from './worker/push'

/** The Android notification channel; the service names its id in each push. */
const CHANNEL = {
  id: 'palvano_default',
  name: 'Уведомления Palvano',
  description: 'Чек-ины, тренировки, программы',
  importance: 4,
  visibility: 1,
  lights: true,
  vibration: true,
} as const

const warn = (error: unknown): void => console.warn('[push] delivery failed:', error)

async function createChannel(plugin: NativePush): Promise<void> {
  if (isAndroid()) await plugin.createChannel(CHANNEL)
}

/** Handles pushes in a native shell while it is in the foreground; otherwise the system shows them. */
export async function startShellPushes(queryClient: QueryClient, router: Router): Promise<void> {
  const auth = useAuthStore()
  const refresh = (data: PushData): void => followPush(queryClient, data)

  watch(
    () => auth.durableAuthorizationScopeId !== null && hasPushTap(),
    (isDue) => {
      // Taking the tap empties its store, so it is handled once at most, even if the recipient
      // check below drops it. A tap that is 120 seconds old or more comes back as null.
      const data = isDue ? takePushTap() : null
      if (!data) return
      // The tapped notification may belong to a person signed in before.
      if (data.recipientTypeId && isForClient(data) !== auth.isClient) return
      refresh(data)
      void router.push(resolvePushRoute(data))
    },
    { immediate: true },
  )

  const plugin = getNativePush()
  plugin.addListener('notificationReceived', ({ notification }) => {
    // Without a registration for the current person, the push is dropped before it touches any
    // query.
    if (!findPushRegistration(auth.durableAuthorizationScopeId)) return
    const data = readPushData(notification.data)
    const title = notification.title || data.title || ''
    const body = notification.body || data.body || ''
    refresh(data)
    // A rest timer push goes on even without text, because showForegroundPush hands it to the
    // timer instead of showing a toast.
    if (title || body || isRestTimerPush(data)) {
      showForegroundPush(router, { title, body, data }).catch(warn)
    }
  })
  // Comes last, so that a failure here rejects the start but leaves the watcher and the listener
  // in place.
  await createChannel(plugin)
}
