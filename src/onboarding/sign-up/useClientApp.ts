import { useEventListener } from '@vueuse/core'
import { ref } from 'vue'
import { useRouter } from 'vue-router'

import { ExplainedError } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { useAuthStore } from '@/identity/authStore'
import { probeIdentityServer } from '@/identity/identityServer'

const NO_ANSWER = 'Страница входа не отвечает. Проверьте интернет и попробуйте ещё раз.'

/** The way into the client's area, for whoever has signed up. */
export function useClientApp(getEmail: () => string) {
  const auth = useAuthStore()
  const router = useRouter()
  const isLeaving = ref(false)
  // The browser's back button shows the page as it was left.
  useEventListener('pageshow', () => (isLeaving.value = false))

  /** People sign in anew: somebody else may be signed in on this phone. */
  async function openClientApp(): Promise<void> {
    if (isLeaving.value) return
    isLeaving.value = true
    // The browser's own error page would take the place of all that was entered.
    if (!(await probeIdentityServer())) {
      showApiErrorToast(new ExplainedError(NO_ANSWER))
      isLeaving.value = false
      return
    }
    try {
      const options = { loginHint: getEmail().trim(), promptLogin: true }
      if (await auth.login('/c/', options)) await router.push('/c/')
      isLeaving.value = false
    } catch {
      location.assign('/c/') // which asks to sign in as well
    }
  }

  return { isLeaving, openClientApp }
}
