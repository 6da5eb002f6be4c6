import { ref } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { useAuthStore } from '@/identity/authStore'

interface SafetyRequest<Answer> {
  send: () => Promise<Answer>
  finish: (answer: Answer) => unknown
  /** For the toast, unless the service says more. */
  failure: string
  /** Stays on the panel. */
  advice: string
}

/**
 * One request at a time, and its answer only for the identity that sent it. That may be one without
 * a profile: who could not finish signing up needs support most.
 */
export function useSafetyRequest() {
  const auth = useAuthStore()
  const isSending = ref(false)
  const requestError = ref('')

  async function run<Answer>({ send, finish, failure, advice }: SafetyRequest<Answer>) {
    if (isSending.value) return
    isSending.value = true
    requestError.value = ''
    const owner = auth.captureRequestOwnerKey()
    try {
      const answer = await send()
      auth.assertRequestOwner(owner)
      await finish(answer)
    } catch (error) {
      showApiErrorToast(error, failure)
      requestError.value = advice
    } finally {
      isSending.value = false
    }
  }

  return { isSending, requestError, run }
}
