import { computed, nextTick, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'

import { isRequestIdentityChangedError } from '@/core/identityChange'
import { registerUnsafeWork } from '@/core/unsafeWork'

import { focusFirstFault } from './focusFirstFault'
import { checkNumbers } from './useTypedNumber'
import { useUnsavedInput, type LeaveQuestion } from './useUnsavedInput'

type Faults<Values> = Partial<Record<keyof Values, string>>

interface FormRules<Values> {
  /** Returns the initial values; called at every (re)start. */
  begin: () => Values
  /** Returns the error messages by field. */
  findFaults?: (values: Values) => Faults<Values>
  /**
   * Called with valid values. If it rejects, they stay in the form; the write shows its own error. Navigate
   * after `submit` has resolved, not here.
   */
  save: (values: Values) => unknown
  /** Whether a file is being uploaded that belongs to the form. */
  isUploading?: () => boolean
  /** The leave question of a form that is a page; such a page can't be left while it is being saved. */
  question?: LeaveQuestion
}

/** The state of a form. Typed values are kept until they are saved or deliberately discarded. */
export function useForm<Values extends object>({
  begin,
  findFaults = () => ({}),
  save,
  isUploading = () => false,
  question,
}: FormRules<Values>) {
  const values = ref(begin()) as Ref<Values>
  const untouched = shallowRef(JSON.stringify(values.value))
  const wasSubmitted = ref(false)
  const isSaving = ref(false)
  const isChanged = computed(() => JSON.stringify(values.value) !== untouched.value)

  const faults = computed(() => findFaults(values.value))
  /** Errors are shown only after the first attempt to submit. */
  const errors = computed<Faults<Values>>(() => (wasSubmitted.value ? faults.value : {}))

  /** Marks the current values as saved. */
  function settle(stored = values.value): void {
    untouched.value = JSON.stringify(stored)
  }

  function restart(): void {
    values.value = begin()
    settle()
    wasSubmitted.value = false
  }

  /** Validates the form or a step of it; focuses the first invalid field and returns false on errors. */
  async function check({ currentTarget }: Event): Promise<boolean> {
    wasSubmitted.value = true
    if (Object.values(faults.value).some(Boolean)) {
      await nextTick()
      focusFirstFault(currentTarget)
      return false
    }
    if (currentTarget instanceof Element && !checkNumbers(currentTarget)) return false
    wasSubmitted.value = false
    return true
  }

  /** Resolves to true if the values were saved. */
  async function submit(event: Event): Promise<boolean> {
    if (isSaving.value || !(await check(event))) return false
    const sent = JSON.stringify(values.value)
    isSaving.value = true
    try {
      await save(values.value)
    } catch (error) {
      // Only logged: the write has shown the error to the user.
      if (!isRequestIdentityChangedError(error)) console.warn('[form] not saved:', error)
      return false
    } finally {
      isSaving.value = false
    }
    untouched.value = sent
    return true
  }

  /**
   * Replaces the values with newer answers of the service until something is typed. `toContent` removes
   * values that are needed only by the form before comparing.
   */
  function follow(
    getRecord: () => unknown,
    toContent: (values: Values) => unknown = (values) => values,
  ): void {
    const write = (values: Values): string => JSON.stringify(toContent(values))
    watch(getRecord, () => {
      if (isSaving.value) return
      const isStored = write(begin()) === write(values.value) // e.g. saved although the answer was lost
      if (isStored) settle()
      else if (isChanged.value) settle(begin())
      else restart()
    })
  }

  const mayLeave = useUnsavedInput({
    isChanged: () => isChanged.value || isUploading(),
    giveUp: () => settle(),
    mustWait: () => question !== undefined && isSaving.value,
    question,
  })
  onScopeDispose(registerUnsafeWork(() => isSaving.value))

  return { values, errors, isChanged, isSaving, restart, follow, check, submit, mayLeave }
}
