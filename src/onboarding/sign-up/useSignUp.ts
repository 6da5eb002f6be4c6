import { onScopeDispose, ref } from 'vue'

import { isOffline } from '@/core/connectivity'
import { ApiError } from '@/core/errors'
import { showApiErrorToast } from '@/core/errorToast'
import { guardInput } from '@/core/inputAtRisk'
import { registerUnsafeWork } from '@/core/unsafeWork'

import {
  finishSignUp,
  markUnanswered,
  useOpenedLink,
  type PublicCapability,
  type PublicCapabilityKind,
} from '../publicCapability'
import { isPublicOutcomeUnknown } from '../publicRequestErrors'
import { beginAccount, type Account } from './account'
import { useClientApp } from './useClientApp'
import { usePublicForm, type LoadForm, type PublicForm } from './usePublicForm'

interface SignUpOptions<Form> {
  kind: PublicCapabilityKind
  link: PublicCapability
  load: LoadForm<Form>
  account: Account
  /** Whether anything was entered. */
  isChanged: () => boolean
  /** The default error message. */
  failure: string
}

const OFFLINE =
  'Нет подключения к интернету. Всё введённое остаётся здесь: отправьте форму, когда связь появится.'

/** The steps from an opened link to the client's area. Entered data is kept in memory only. */
export function useSignUp<Form extends PublicForm>({
  kind,
  link,
  load,
  account,
  isChanged,
  failure,
}: SignUpOptions<Form>) {
  const { isGone, ...publicForm } = usePublicForm(kind, link, load)

  /** A registration had no answer, so the account may exist. For invitations the service can be asked. */
  let mayHaveAccount = kind === 'onboarding' && link.isUnanswered === true
  /** The e-mail address of that registration. */
  let sentEmail: string | undefined
  const outcome = ref<'open' | 'unknown' | 'done'>(mayHaveAccount ? 'unknown' : 'open')
  const isSending = ref(false)
  const refusal = ref('')

  function settleFailure(reason: unknown, email: string): void {
    if (isPublicOutcomeUnknown(reason)) {
      mayHaveAccount = true
      sentEmail ??= email
      outcome.value = 'unknown'
      return
    }
    markUnanswered(kind, link.id, mayHaveAccount)
    refusal.value = reason instanceof ApiError ? reason.message : failure
    showApiErrorToast(reason, failure)
  }

  /** False offline: a request that may have got through would leave open whether an account exists. */
  function mayBegin(): boolean {
    refusal.value = isOffline() ? OFFLINE : ''
    return refusal.value === ''
  }

  /** Not a mutation of the query client, which would keep the password in memory for a while. */
  async function register(send: () => Promise<unknown>): Promise<void> {
    if (isSending.value || !mayBegin()) return
    const { email } = account
    isSending.value = true
    markUnanswered(kind, link.id, true)
    try {
      await send()
      sentEmail = email
      Object.assign(account, beginAccount())
      outcome.value = 'done'
      finishSignUp(kind, link.id)
    } catch (reason) {
      settleFailure(reason, email)
    } finally {
      isSending.value = false
    }
  }

  const { isLeaving, openClientApp, returnToClientApp } = useClientApp(
    () => sentEmail ?? account.email,
  )

  const isAtRisk = (): boolean =>
    outcome.value !== 'done' &&
    !isGone.value &&
    !isLeaving.value &&
    (isSending.value || outcome.value === 'unknown' || isChanged())
  onScopeDispose(registerUnsafeWork(isAtRisk))
  guardInput(isAtRisk)

  const opened = useOpenedLink(kind)
  return {
    kind,
    ...publicForm,
    outcome,
    isSending,
    refusal,
    mayBegin,
    register,
    isLeaving,
    openClientApp,
    returnToClientApp,
    /** Whether to keep the state when the page is left; not after another link was opened. */
    isWorthKeeping: (): boolean =>
      opened.value?.id === link.id && (outcome.value === 'done' || isAtRisk()),
  }
}

export type SignUp<Form extends PublicForm = PublicForm> = ReturnType<typeof useSignUp<Form>>
