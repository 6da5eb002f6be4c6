/*
 * On mounting, counts the visit and then tries the ways in one after another: an offline session,
 * the stored session, a prepared direct login, and last a silent sign-on. Each step ends the
 * sequence if it succeeds or takes over. Marks in the session storage keep the count and the
 * silent sign-on from repeating within a tab.
 */
import { onMounted, ref } from 'vue'
import { useRoute } from 'vue-router'

import { trackMarketingEvent } from '@/core/marketing'
import { isIOS, isWeb } from '@/core/platform'
import { useAuthStore } from '@/identity/authStore'
import { wasSignedOut } from '@/identity/signedOutMark'

import { readSessionMark, writeSessionMark } from '../sessionMark'
import { SILENT_SIGN_ON_MARK, VISIT_MARK } from './sessionMarks'
import type { SignIn } from './signIn'
import { OFFLINE_TEXT } from './texts'

function countVisit(): void {
  if (readSessionMark(VISIT_MARK)) return
  writeSessionMark(VISIT_MARK, true)
  trackMarketingEvent('welcome_opened', { sectionId: 'welcome' })
}

/** Tries to get the visitor in without a click. */
export function useAutomaticEntry(signIn: SignIn, prepareDirectLogin?: () => Promise<void>) {
  const auth = useAuthStore()
  const route = useRoute()
  /** A warning would be wrong as long as a stored session may still open. */
  const isResuming = ref(true)

  async function startStore(): Promise<void> {
    if (auth.isInitialized) return
    try {
      await auth.init()
    } catch {
      // The error ends here, so `enter` goes on with its next steps.
      signIn.hasStartFailed.value = true
      signIn.message.value = OFFLINE_TEXT
    }
  }

  async function signOnSilently(): Promise<void> {
    if (readSessionMark(SILENT_SIGN_ON_MARK)) {
      writeSessionMark(SILENT_SIGN_ON_MARK, false) // it came back without a session
      return
    }
    // Set before the attempt, because the login may leave the page. If the visitor returns without
    // a session, the branch above finds the mark and stops, which prevents an endless loop.
    writeSessionMark(SILENT_SIGN_ON_MARK, true)
    const { redirect } = route.query
    // A repeated query parameter arrives as an array and is ignored like a missing one.
    const isGiven = typeof redirect === 'string' && redirect !== ''
    // Encoded, as it becomes a value inside another URL: "/c/notifications" gives
    // "?redirect=%2Fc%2Fnotifications".
    const query = isGiven ? `?redirect=${encodeURIComponent(redirect)}` : ''
    try {
      await auth.silentLogin(`/welcome${query}`)
    } catch {
      // No round trip took place, so the next visit may try again.
      writeSessionMark(SILENT_SIGN_ON_MARK, false)
    }
  }

  /** The visitor may have gone elsewhere meanwhile, or clicked. */
  const isIdle = (): boolean => !signIn.hasLeft.value && !signIn.opening.value

  async function enter(): Promise<void> {
    if (!signIn.isOnline.value && (await signIn.resumeOffline())) return
    isResuming.value = false
    await startStore()
    if (await signIn.leaveWhenSignedIn()) return
    if (prepareDirectLogin) return prepareDirectLogin()
    if (!isWeb() || isIOS()) return
    const isReachable = await signIn.reachIdentityServer()
    // Checking the server takes time, and a visitor who acted meanwhile must not be redirected.
    if (!isIdle()) return
    if (!isReachable) await signIn.resumeOffline()
    else if (!wasSignedOut()) await signOnSilently()
  }

  onMounted(() => {
    countVisit()
    return enter()
  })
  return { isResuming }
}
