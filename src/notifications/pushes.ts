/*
 * Joins this page to the push worker and to the push stream of the device registered to the
 * signed-in person. The worker side looks the registration up on each request, while the stream
 * side watches its token and holds one stream per address.
 */
import type { QueryClient } from '@tanstack/vue-query'
import { watch } from 'vue'
import type { Router } from 'vue-router'

import { findPushRegistration } from '@/push/registration'

import { followPush } from './followPush'
import { listenToPushWorker } from './foregroundPush'
import { holdPushStream } from './pushStream'
import { showForegroundPush } from './showForegroundPush'

const warn = (error: unknown): void => console.warn('[push] delivery failed:', error)

/** Shows the signed-in person's pushes in this page. */
export function startPushes(
  getOwnerId: () => string | null,
  queryClient: QueryClient,
  router: Router,
): void {
  const findDevice = () => findPushRegistration(getOwnerId())

  listenToPushWorker({
    getOwnerId: () => findDevice()?.ownerId ?? null,
    show: (push) => showForegroundPush(router, push),
    refresh: (data) => followPush(queryClient, data),
    open: (path) => router.push(path),
  })

  watch(
    () => findDevice()?.token,
    (address, _, onCleanup) => {
      if (!address) return
      const end = new AbortController()
      // Vue runs this cleanup before the callback's next run and when the watcher stops, so the
      // old stream is told to end before another address is taken up.
      onCleanup(() => end.abort())
      holdPushStream(address, end.signal).catch((error: unknown) => {
        // A rejection after the abort belongs to the intended end, so it isn't logged.
        if (!end.signal.aborted) warn(error)
      })
    },
    { immediate: true },
  )
}
