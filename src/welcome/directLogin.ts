/*
 * Keeps a sign-in address ready for a plain link and replaces it once it is too old. `prepare`
 * fetches the address and notes its expiry; clicks reach it through `follow`, page events through
 * `renew`. Failures are shown through the shared `signIn` state.
 */
import { onScopeDispose, ref } from 'vue'

import { useAuthStore } from '@/identity/authStore'
import { sendAuthPhaseBeacon } from '@/identity/identityServer'

import type { SignIn } from './signIn'
import { NO_ANSWER_TEXT } from './texts'

const LINK_LIFETIME = 5 * 60 * 1000

/** Prepares the sign-in address for a plain link, for browsers that block navigations by scripts. */
export function useDirectLogin(signIn: SignIn) {
  const auth = useAuthStore()
  const address = ref<string | null>(null)
  let expiresAt = 0
  let isPreparing = false

  async function prepare(): Promise<void> {
    // A call during a running preparation is dropped, not queued.
    if (isPreparing) return
    isPreparing = true
    address.value = null
    signIn.offersNewSignIn.value = false
    signIn.message.value = ''
    try {
      const prepared = await auth.prepareWebLoginUrl(signIn.target.value)
      if (signIn.hasLeft.value) return
      address.value = prepared
      expiresAt = Date.now() + LINK_LIFETIME
      sendAuthPhaseBeacon('login-link-ready')
    } catch {
      signIn.message.value = NO_ANSWER_TEXT
      signIn.offersNewSignIn.value = true
    } finally {
      isPreparing = false
    }
  }

  const isExpired = (): boolean => address.value !== null && Date.now() >= expiresAt

  function follow(event: MouseEvent): void {
    if (isExpired()) {
      // The old address must not be followed; the visitor clicks again once the new one is there.
      event.preventDefault()
      void prepare()
      return
    }
    sendAuthPhaseBeacon('login-link-click')
    signIn.watchdog.arm()
  }

  // A page restored by the browser gets a new address in any case, a tab that becomes visible
  // again only after expiry.
  function renew(isRestored = false): void {
    if (!auth.isAuthenticated && (isRestored || isExpired())) void prepare()
  }

  const listeners = new AbortController()
  const { signal } = listeners
  window.addEventListener('pageshow', ({ persisted }) => renew(persisted), { signal })
  document.addEventListener(
    'visibilitychange',
    () => document.visibilityState === 'visible' && renew(),
    { signal },
  )
  onScopeDispose(() => listeners.abort())
  return { address, prepare, follow }
}
