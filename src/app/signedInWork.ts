/*
 * Starts the jobs of a session in one synchronous call and hands the same query client to those
 * that need it. signedInStart.ts calls it once, after the first sign-in, so nothing here guards
 * against a second call. Jobs that only some devices need are imported through `startWhenLoaded`,
 * which repeats a failed import, so they begin later than the others.
 */
import type { QueryClient } from '@tanstack/vue-query'

import { startDraftSync } from '@/client-drafts/start'
import { isNative } from '@/core/platform'
import { useAuthStore } from '@/identity/authStore'
import { followConsents } from '@/identity/consent/queries'
import { startPushes } from '@/notifications/pushes'
import { startPushRegistration } from '@/push/start'
import { ignoreStrayPresses } from '@/ui/doubleClick'
import { forgetOwnAnswers } from '@/workout/forgetOwnTraining'
import { areVideosLate } from '@/workout/lateVideos'

import { startOutbox } from './outbox'
import { startRestTimerWhenWanted } from './restTimerStart'
import { getAppRouter } from './router'
import { startWhenLoaded } from './startWhenLoaded'

/** Starts the background work of a signed-in session: outbox, drafts, rest timer, pushes, uploads. */
export function startSignedInWork(queryClient: QueryClient): void {
  ignoreStrayPresses()
  startOutbox(queryClient)
  startDraftSync()
  startRestTimerWhenWanted()
  const auth = useAuthStore()
  // In a browser the scope is passed as a function, so each call reads the store's current value
  // and not the one from the start.
  if (isNative()) {
    void startWhenLoaded(
      () => import('@/notifications/shellPushes'),
      ({ startShellPushes }) => void startShellPushes(queryClient, getAppRouter()),
    )
  } else startPushes(() => auth.durableAuthorizationScopeId, queryClient, getAppRouter())
  startPushRegistration()
  if (isNative() || areVideosLate()) {
    void startWhenLoaded(
      () => import('@/workout/sendLateVideos'),
      ({ startLateVideos }) => startLateVideos(queryClient),
    )
  }
  // Other types of consent are ignored, and the callback doesn't wait for `forgetOwnAnswers` to
  // finish.
  followConsents(queryClient, (type) => {
    if (type === 'health_data') void forgetOwnAnswers(queryClient)
  })
}
