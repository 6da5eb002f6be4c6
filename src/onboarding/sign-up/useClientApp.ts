import { useEventListener } from '@vueuse/core'
import { ref } from 'vue'
import { useRouter } from 'vue-router'

import { ExplainedError } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { useAuthStore } from '@/identity/authStore'
import { probeIdentityServer } from '@/identity/identityServer'
import { readProfileHint } from '@/identity/profileHint'
import { readStoredWebTokens } from '@/identity/webTokenStorage'

const NO_ANSWER = 'Страница входа не отвечает. Проверьте интернет и попробуйте ещё раз.'

/** Whether a client was signed in here last, and hasn't signed out. */
function isClientKnown(): boolean {
  const tokens = readStoredWebTokens()
  return tokens !== null && readProfileHint(tokens.ownerIdentityId)?.userType === 'Client'
}

/** Opens the client's area after a sign-up. */
export function useClientApp(getEmail: () => string) {
  const auth = useAuthStore()
  const router = useRouter()
  const isLeaving = ref(false)
  // The back button restores the page from the browser's cache in its old state: enable the button again.
  useEventListener('pageshow', () => (isLeaving.value = false))

  /** Ends an existing session first, since another person may be signed in on this device. */
  async function openClientApp(): Promise<void> {
    if (isLeaving.value) return
    isLeaving.value = true
    // Check the connection first: the browser's error page would replace the form with its values.
    if (!(await probeIdentityServer())) {
      showApiErrorToast(new ExplainedError(NO_ANSWER))
      isLeaving.value = false
      return
    }
    try {
      const options = { loginHint: getEmail().trim(), promptLogin: true }
      if (await auth.login('/c/', options)) await router.replace('/c/')
      isLeaving.value = false
    } catch {
      location.assign('/c/') // also leads to the sign-in
    }
  }

  /** For whoever comes back by a used link; the area's guard asks for the password if it must. */
  async function returnToClientApp(): Promise<void> {
    if (!isClientKnown()) return openClientApp()
    isLeaving.value = true
    await router.push('/c/').finally(() => (isLeaving.value = false))
  }

  return { isLeaving, openClientApp, returnToClientApp }
}
