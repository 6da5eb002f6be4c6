/*
 * Holds the sign-in state of the welcome page and the steps that clicks and the automatic entry
 * have in common. Both kinds of click go through `open`, which uses `opening` as a lock, starts
 * the store, runs the navigation and turns a failure into a message. `leaveWhenSignedIn` is the
 * way out to the destination, and the watchdog covers a navigation that never happens.
 */
import { computed, onScopeDispose, ref, watch } from 'vue'
import { useRouter } from 'vue-router'

import { markReachable, probeServer, useConnectivity } from '@/core/connectivity'
import { ExplainedError } from '@/core/errors'
import { trackMarketingEvent } from '@/core/marketing'
import { sanitizeMarketingPath } from '@/core/marketingText'
import { isWeb } from '@/core/platform'
import { writeSessionMark } from '@/core/sessionMark'
import { useAuthStore } from '@/identity/authStore'
import { MissingAdapterError } from '@/identity/errors'
import { probeIdentityServer, sendAuthPhaseBeacon } from '@/identity/identityServer'

import { useNavigationWatchdog } from './navigationWatchdog'
import { SILENT_SIGN_ON_MARK } from './sessionMarks'
import { NO_ANSWER_TEXT, OFFLINE_TEXT, STUCK_TEXT } from './texts'
import { useWelcomeTarget } from './welcomeTarget'

/** "silent": a sign-in without a click is being tried. */
type Opening = 'login' | 'registration' | 'silent'

/** Sign-in and registration by click. `useAutomaticEntry` shares the state. */
export function useSignIn() {
  const auth = useAuthStore()
  const router = useRouter()
  const { status } = useConnectivity()
  const { target, destination } = useWelcomeTarget()

  const isOnline = computed(() => status.value === 'online')
  const hasStartFailed = ref(false)
  const message = ref('')
  const opening = ref<Opening | null>(null)
  const offersNewSignIn = ref(false)
  const hasLeft = ref(false)
  /** After a click, the automatic sign-in stops. */
  const hasClicked = ref(false)

  // A login promise may stay pending while the browser tries to leave, so the `finally` in `open`
  // may never run. This frees the buttons instead.
  const watchdog = useNavigationWatchdog(() => {
    sendAuthPhaseBeacon('login-navigation-timeout')
    offersNewSignIn.value = true
    message.value = STUCK_TEXT
    opening.value = null
  })

  async function leaveWhenSignedIn(): Promise<boolean> {
    if (!auth.isAuthenticated || hasLeft.value) return false
    // Cleared before leaving, so that a later visit in this tab may try the silent sign-in again.
    writeSessionMark(SILENT_SIGN_ON_MARK, false)
    await router.replace(destination.value)
    return true
  }

  async function resumeOffline(): Promise<boolean> {
    try {
      // True only if the session opened and the route was replaced; false tells the caller to go
      // on.
      return (await auth.resumeOfflineSession()) && (await leaveWhenSignedIn())
    } catch {
      return false // no usable session on the device
    }
  }

  async function startStore(): Promise<void> {
    message.value = ''
    // After a failed start, a click doesn't repeat the initialisation but goes straight to the
    // navigation.
    if (auth.isInitialized || hasStartFailed.value) return
    try {
      await auth.init()
    } catch {
      hasStartFailed.value = true // signing in may work all the same
    }
  }

  async function reachIdentityServer(): Promise<boolean> {
    const mayTry = isOnline.value && !hasStartFailed.value
    const isReachable = mayTry && (await probeIdentityServer())
    if (isReachable) markReachable()
    if (hasClicked.value) return isReachable // the click's own outcome is shown instead
    // Without an attempt nothing new is known, so an earlier failure keeps its value.
    if (mayTry) hasStartFailed.value = !isReachable
    message.value = isReachable ? '' : OFFLINE_TEXT
    return isReachable
  }

  async function open(
    kind: 'login' | 'registration',
    navigate: () => Promise<unknown>,
  ): Promise<void> {
    // A silent attempt holds the lock too, so clicks are ignored until it is released.
    if (opening.value) return
    opening.value = kind
    hasClicked.value = true
    sendAuthPhaseBeacon(`${kind}-click`)
    try {
      if (kind === 'login' && !isOnline.value && (await resumeOffline())) return
      await startStore()
      if (await leaveWhenSignedIn()) return
      await navigate()
      await leaveWhenSignedIn() // native shells sign in without leaving the page
    } catch (error) {
      // A login that fails although the device seemed online can still open the stored session
      // before an error is shown.
      if (kind === 'login' && (await resumeOffline())) return
      if (error instanceof MissingAdapterError && (await probeServer(true)))
        return location.reload()
      const isExplained = error instanceof ExplainedError
      // An explained error brings its own text and doesn't count as a failed start, so it won't
      // block later probes.
      hasStartFailed.value = !isExplained
      message.value = isExplained ? error.message : NO_ANSWER_TEXT
    } finally {
      // Otherwise the watchdog could replace the outcome with its own text up to 12 seconds later.
      watchdog.disarm()
      opening.value = null
    }
  }

  const signIn = (): Promise<void> =>
    open('login', () => {
      if (isWeb()) watchdog.arm()
      return auth.login(target.value)
    })

  const register = (): Promise<void> =>
    open('registration', () => {
      const properties = { redirect: sanitizeMarketingPath(target.value) }
      trackMarketingEvent('registration_started', { ctaId: 'welcome_register', properties })
      return auth.register(target.value)
    })

  // Runs at once, so a page opened offline says so from the start. Coming back online clears the
  // text only if no failed start has to stay explained.
  watch(
    isOnline,
    (online) => {
      if (!online) message.value = OFFLINE_TEXT
      else if (!hasStartFailed.value) message.value = ''
    },
    { immediate: true },
  )
  // With the back button, browsers may restore the page with its disabled buttons.
  function showAgain({ persisted }: PageTransitionEvent): void {
    if (persisted) opening.value = null
  }
  window.addEventListener('pageshow', showAgain)
  onScopeDispose(() => {
    window.removeEventListener('pageshow', showAgain)
    // Steps still awaiting an answer read this after the page is gone and don't change the route.
    hasLeft.value = true
  })

  return {
    target,
    isOnline,
    hasStartFailed,
    message,
    opening,
    offersNewSignIn,
    hasLeft,
    hasClicked,
    watchdog,
    leaveWhenSignedIn,
    resumeOffline,
    reachIdentityServer,
    signIn,
    register,
  }
}

export type SignIn = ReturnType<typeof useSignIn>
