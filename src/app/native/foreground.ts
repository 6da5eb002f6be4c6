import { focusManager } from '@tanstack/vue-query'

import { markReachable } from '@/core/connectivity'
import type { NativeApp } from '@/core/nativeApp'
import { holdOutbox, requestOutboxSync } from '@/core/outbox'
import type { AuthStore } from '@/identity/authStore'

/**
 * Milliseconds in the background after which the token may have expired. In the foreground, tokens are
 * renewed this long before they expire.
 */
const TOKEN_RESERVE = 60_000

/** When the application returns to the foreground, renews an old token before any request is sent. */
export async function followForeground(app: NativeApp, auth: AuthStore): Promise<void> {
  let isActive = true
  let leftAt = 0
  let renewing: Promise<void> | null = null

  const isTokenOld = (): boolean => Date.now() - leftAt > TOKEN_RESERVE
  holdOutbox(() => renewing !== null || (!isActive && isTokenOld()))

  function leave(): void {
    if (isActive) leftAt = Date.now()
    isActive = false
    focusManager.setFocused(false)
  }

  async function renew(): Promise<void> {
    try {
      if ((await auth.refreshToken()) && auth.authMode === 'online') markReachable()
    } catch (error) {
      console.warn('[lifecycle] Native foreground reconciliation failed:', error)
    }
    renewing = null
  }

  async function comeBack(): Promise<void> {
    if (isActive) return
    isActive = true
    if (auth.isAuthenticated && isTokenOld()) renewing ??= renew()
    await renewing
    if (!isActive) return
    focusManager.setFocused(true)
    void requestOutboxSync()
  }

  await Promise.all([
    app.addListener('appStateChange', (state) => (state.isActive ? void comeBack() : leave())),
    app.addListener('pause', leave),
    app.addListener('resume', () => void comeBack()),
  ])
  const state = await app.getState().catch(() => null)
  if (state?.isActive === false) leave()
}
