import { onMounted, onScopeDispose, ref, watch } from 'vue'
import { useRoute } from 'vue-router'

import { trackMarketingEvent } from '@/core/marketing'
import { isIOS, isWeb } from '@/core/platform'
import { readSessionMark, writeSessionMark } from '@/core/sessionMark'
import { useAuthStore } from '@/identity/authStore'
import { wasSignedOut } from '@/identity/signedOutMark'

import { SILENT_SIGN_ON_MARK, VISIT_MARK } from './sessionMarks'
import type { SignIn } from './signIn'
import { NO_ANSWER_TEXT, OFFLINE_TEXT } from './texts'

/** Milliseconds for which the buttons are disabled while a silent sign-in is tried. */
const SHORT_WAIT = 2500

function countVisit(): void {
  if (readSessionMark(VISIT_MARK)) return
  writeSessionMark(VISIT_MARK, true)
  trackMarketingEvent('welcome_opened', { sectionId: 'welcome' })
}

/** Signs visitors in without a click if the device or the identity server has a session. */
export function useAutomaticEntry(signIn: SignIn, prepareDirectLogin?: () => Promise<void>) {
  const auth = useAuthStore()
  const route = useRoute()
  /** True while a stored session may still open; warnings are hidden until then. */
  const isResuming = ref(true)

  /** On a tab's first visit, the page is left for a silent sign-in at the identity server. */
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
    if (!writeSessionMark(SILENT_SIGN_ON_MARK, true)) return // without the mark, the redirects would never end
    const { redirect } = route.query
    const isGiven = typeof redirect === 'string' && redirect !== ''
    const query = isGiven ? `?redirect=${encodeURIComponent(redirect)}` : ''
    clearTimeout(timer)
    signIn.opening.value = 'silent'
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
    const isBack = readSessionMark(SILENT_SIGN_ON_MARK) // from the silent sign-in, without a session
    writeSessionMark(SILENT_SIGN_ON_MARK, false)
    if (auth.hasSignInFailed) {
      signIn.hasStartFailed.value = true
      signIn.message.value = NO_ANSWER_TEXT
      return
    }
    if (!isWeb() || isIOS() || isBack) return
    const isReachable = await signIn.reachIdentityServer()
    if (signIn.hasLeft.value || signIn.hasClicked.value) return
    if (!isReachable) await signIn.resumeOffline()
    else if (!wasSignedOut()) await signOnSilently()
  }

  // The session may arrive later, after a slow start or a sign-in in another tab.
  watch(
    () => auth.isAuthenticated,
    (isSignedIn) => isSignedIn && signIn.leaveWhenSignedIn(),
  )

  let timer: ReturnType<typeof setTimeout> | undefined
  function letClick(): void {
    if (signIn.opening.value === 'silent') signIn.opening.value = null
  }
  onScopeDispose(() => clearTimeout(timer))

  onMounted(async () => {
    countVisit()
    if (leavesByItself) {
      signIn.opening.value = 'silent' // disables the buttons: the page is about to be left
      timer = setTimeout(letClick, SHORT_WAIT)
    }
    await enter()
    letClick()
  })
  return { isResuming }
}
