import { useQuery } from '@tanstack/vue-query'
import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, ref, watchEffect } from 'vue'

import { ApiError } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { publicLinks } from '@/core/queryKeys/onboarding'
import { registerUnsafeWork } from '@/core/unsafeWork'
import type { PublicBranding } from '@/domain/onboarding'
import { useAuthStore } from '@/identity/authStore'

import {
  clearPublicCapability,
  usePublicCapability,
  type PublicCapability,
  type PublicCapabilityKind,
} from '../publicCapability'
import { isPublicLinkRejected, isPublicOutcomeUnknown } from '../publicRequestErrors'

export interface PublicForm extends PublicBranding {
  isValid: boolean
}

interface SignUpOptions<Form> {
  kind: PublicCapabilityKind
  link: PublicCapability
  load: (code: string, signal: AbortSignal) => Promise<Form>
  /** People have entered something. */
  isChanged: () => boolean
  getEmail: () => string
  /** What a failure says that has no words of its own. */
  failure: string
}

/** From an opened link to the client's area. Whatever a stranger enters lies in memory only. */
export function useSignUp<Form extends PublicForm>({
  kind,
  link,
  load,
  isChanged,
  getEmail,
  failure,
}: SignUpOptions<Form>) {
  const {
    data: form,
    error,
    errorUpdateCount,
    isFetching,
    refetch,
  } = useQuery({
    queryKey: publicLinks[kind](link.id),
    queryFn: ({ signal }) => load(link.code, signal),
    enabled: ({ state }) => !isPublicLinkRejected(state.error),
    networkMode: 'always',
    staleTime: Infinity, // people answer what they were asked
  })
  const isGone = computed(() => isPublicLinkRejected(error.value) || form.value?.isValid === false)
  watchEffect(() => isGone.value && clearPublicCapability(kind, link.id))

  const outcome = ref<'open' | 'unknown' | 'done'>('open')
  const isSending = ref(false)
  const refusal = ref('')
  /** Of a registration that may have made an account. */
  let sentEmail: string | undefined

  function refuse(reason: unknown): void {
    refusal.value = reason instanceof ApiError ? reason.message : failure
    showApiErrorToast(reason, failure)
  }

  /** The request is no mutation of the query client's: that would keep the password for a while. */
  async function register(send: () => Promise<unknown>): Promise<void> {
    if (isSending.value) return
    isSending.value = true
    refusal.value = ''
    const email = getEmail()
    try {
      await send()
      sentEmail = email
      outcome.value = 'done'
      clearPublicCapability(kind, link.id)
    } catch (reason) {
      if (isPublicOutcomeUnknown(reason)) {
        sentEmail ??= email
        outcome.value = 'unknown'
      } else refuse(reason)
    } finally {
      isSending.value = false
    }
  }

  const auth = useAuthStore()
  const isLeaving = ref(false)
  // The browser's back button shows the page as it was left.
  useEventListener('pageshow', () => (isLeaving.value = false))

  /** The newcomer signs in by themself: somebody else may be signed in on this phone. */
  async function openClientApp(): Promise<void> {
    if (isLeaving.value) return
    isLeaving.value = true
    const loginHint = (sentEmail ?? getEmail()).trim()
    try {
      await auth.login('/c/', { loginHint, promptLogin: true })
    } catch {
      location.assign('/c/') // which asks to sign in as well
    }
  }

  const isAtRisk = (): boolean =>
    outcome.value !== 'done' &&
    !isGone.value &&
    !isLeaving.value &&
    (isSending.value || outcome.value === 'unknown' || isChanged())
  onScopeDispose(registerUnsafeWork(isAtRisk))
  useEventListener('beforeunload', (event) => {
    if (isAtRisk()) event.preventDefault()
  })

  const opened = usePublicCapability(kind)
  return {
    kind,
    form,
    /** Why there is no form; null while it is asked for once more. */
    error,
    isLoading: computed(() => !form.value && errorUpdateCount.value === 0),
    isFetching,
    refetch,
    outcome,
    isSending,
    refusal,
    register,
    isLeaving,
    openClientApp,
    /** Also when the page is left for a while, unless another link was opened since. */
    isWorthKeeping: (): boolean => isAtRisk() && opened.value?.id === link.id,
  }
}

export type SignUp<Form extends PublicForm = PublicForm> = ReturnType<typeof useSignUp<Form>>
