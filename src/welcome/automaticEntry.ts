import { onMounted, ref } from 'vue'
import { useRoute } from 'vue-router'

import { trackMarketingEvent } from '@/core/marketing'
import { isIOS, isWeb } from '@/core/platform'
import { readSessionMark, writeSessionMark } from '@/core/sessionMark'
import { useAuthStore } from '@/identity/authStore'
import { wasSignedOut } from '@/identity/signedOutMark'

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

  /** On a first visit the page asks the identity server, and leaves for it. */
  const leavesByItself =
    !prepareDirectLogin &&
    isWeb() &&
    !isIOS() &&
    !wasSignedOut() &&
    !readSessionMark(SILENT_SIGN_ON_MARK)

  async function startStore(): Promise<void> {
    if (auth.isInitialized) return
    try {
      await auth.init()
    } catch {
      signIn.hasStartFailed.value = true
      signIn.message.value = OFFLINE_TEXT
    }
  }

  async function signOnSilently(): Promise<void> {
    if (readSessionMark(SILENT_SIGN_ON_MARK)) {
      writeSessionMark(SILENT_SIGN_ON_MARK, false) // it came back without a session
      return
    }
    if (!writeSessionMark(SILENT_SIGN_ON_MARK, true)) return // it would come back for ever
    const { redirect } = route.query
    const isGiven = typeof redirect === 'string' && redirect !== ''
    const query = isGiven ? `?redirect=${encodeURIComponent(redirect)}` : ''
    signIn.watchdog.arm()
    try {
      await auth.silentLogin(`/welcome${query}`)
    } catch {
      writeSessionMark(SILENT_SIGN_ON_MARK, false)
    } finally {
      signIn.watchdog.disarm()
    }
  }

  async function enter(): Promise<void> {
    if (!signIn.isOnline.value && (await signIn.resumeOffline())) return
    isResuming.value = false
    await startStore()
    if (await signIn.leaveWhenSignedIn()) return
    if (prepareDirectLogin) return prepareDirectLogin()
    if (!isWeb() || isIOS()) return
    const isReachable = await signIn.reachIdentityServer()
    const isClicked = !leavesByItself && signIn.opening.value !== null
    if (signIn.hasLeft.value || isClicked) return
    if (!isReachable) await signIn.resumeOffline()
    else if (!wasSignedOut()) await signOnSilently()
  }

  onMounted(async () => {
    countVisit()
    if (!leavesByItself) return enter()
    signIn.opening.value = 'login' // a click would get lost with the page
    await enter()
    signIn.opening.value = null
  })
  return { isResuming }
}
