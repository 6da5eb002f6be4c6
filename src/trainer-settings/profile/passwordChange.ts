/*
 * Holds the typed passwords of the change dialog and sends them once they pass the local checks. A
 * failed attempt turns into a message and keeps the input, while success or leaving clears
 * everything through `restart`.
 */
import { computed, onScopeDispose, ref } from 'vue'

import { ApiError, UnknownOutcomeError } from '@/core/errors'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { registerUnsafeWork } from '@/core/unsafeWork'
import { useChangePassword } from '@/settings/queries'
import { toast } from '@/ui/toast'

const SHORTEST = 8
const NOT_CHANGED = 'Не удалось изменить пароль. Попробуйте позже.'
const LOST = 'Ответ сервера не пришёл. Возможно, новый пароль уже действует.'
const LOST_BEFORE = 'Возможно, новый пароль действует уже после прошлой попытки.'

/**
 * Descriptions "A" and "B" become "A. B". If there are none, the problem's detail is used, then
 * the general text.
 */
function explain(error: unknown): string {
  if (!(error instanceof ApiError)) return NOT_CHANGED
  const descriptions = error.validationErrors.map(({ description }) => description)
  return descriptions.join('. ') || error.problem?.detail || NOT_CHANGED
}

const blank = () => ({ current: '', next: '', repeated: '' })

/** Typed passwords aren't kept as unsaved input: closing the dialog drops them without a question. */
export function usePasswordChange() {
  const { mutateAsync: change } = useChangePassword()
  const values = ref(blank())
  const failure = ref('')
  const isSaving = ref(false)
  // Outlives later failed attempts and is cleared only by `restart`, so that a refusal after a
  // lost answer can mention that the new password may already work.
  let wasLost = false

  const isChanged = computed(() => Object.values(values.value).some(Boolean))
  const hint = computed(() => {
    const { next, repeated } = values.value
    // Length comes first: seven characters give this hint even if the repetition matches. A
    // mismatch is told only once the repetition has been started.
    if (next && next.length < SHORTEST) return `Минимум ${SHORTEST} символов`
    return repeated && repeated !== next ? 'Пароли не совпадают' : ''
  })
  const canSubmit = computed(() => {
    const { current, next, repeated } = values.value
    return current !== '' && next.length >= SHORTEST && next === repeated
  })

  function restart(): void {
    values.value = blank()
    failure.value = ''
    wasLost = false
  }

  async function submit(): Promise<boolean> {
    // Also stops a second submit while the first is still running.
    if (isSaving.value || !canSubmit.value) return false
    const { current, next } = values.value
    failure.value = ''
    isSaving.value = true
    try {
      await change({ currentPassword: current, newPassword: next })
    } catch (error) {
      // Ends without a message, leaving the typed values in place.
      if (isRequestIdentityChangedError(error)) return false
      if (error instanceof UnknownOutcomeError) {
        failure.value = LOST
        wasLost = true
      } else {
        const reason = explain(error)
        // A final dot is cut before the joining one, so "A." continues as "A. " and not "A.. ".
        failure.value = wasLost ? `${reason.replace(/\.$/, '')}. ${LOST_BEFORE}` : reason
      }
      return false
    } finally {
      isSaving.value = false
    }
    toast.success('Пароль успешно изменён')
    restart()
    return true
  }

  async function mayLeave(): Promise<boolean> {
    restart()
    return true
  }

  // What the registration returns is run when the scope is disposed.
  onScopeDispose(registerUnsafeWork(() => isSaving.value || isChanged.value))
  return { values, hint, failure, canSubmit, isChanged, isSaving, restart, submit, mayLeave }
}
