import { computed, nextTick, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'

import { isRequestIdentityChangedError } from '@/core/identityChange'
import { registerUnsafeWork } from '@/core/unsafeWork'

import { focusFirstFault } from './focusFirstFault'
import { checkNumbers } from './useTypedNumber'
import { useUnsavedInput, type LeaveQuestion } from './useUnsavedInput'

type Faults<Values> = Partial<Record<keyof Values, string>>

interface FormRules<Values> {
  /** What the form begins with, asked at every start. */
  begin: () => Values
  /** What is wrong with the values, by field. */
  findFaults?: (values: Values) => Faults<Values>
  /**
   * Gets values without faults. When it fails, they stay in the form; the write itself tells why.
   * Where to go next is decided once `submit` has answered.
   */
  save: (values: Values) => unknown
  /** A file is on its way into the values. */
  isUploading?: () => boolean
  /** For a form that is a page of its own: nobody leaves it while it is being saved. */
  question?: LeaveQuestion
}

/** Typed values on their way to a write: kept until they are saved or given up on purpose. */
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
  /** Nobody is blamed for a field before the first try to send it. */
  const errors = computed<Faults<Values>>(() => (wasSubmitted.value ? faults.value : {}))

  /** Nothing of what is there now has to be saved. */
  function settle(stored = values.value): void {
    untouched.value = JSON.stringify(stored)
  }

  function restart(): void {
    values.value = begin()
    settle()
    wasSubmitted.value = false
  }

  /** Whether a form, or a step of it, can be sent; else the first wrong field says why. */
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

  /** Tells whether the values were saved. */
  async function submit(event: Event): Promise<boolean> {
    if (isSaving.value || !(await check(event))) return false
    const sent = JSON.stringify(values.value)
    isSaving.value = true
    try {
      await save(values.value)
    } catch (error) {
      // The user knows: a write tells by itself why it failed.
      if (!isRequestIdentityChangedError(error)) console.warn('[form] not saved:', error)
      return false
    } finally {
      isSaving.value = false
    }
    untouched.value = sent
    return true
  }

  /**
   * As long as nothing was typed, newer answers take its place. `toContent` leaves out what the form
   * merely remembers.
   */
  function follow(
    getRecord: () => unknown,
    toContent: (values: Values) => unknown = (values) => values,
  ): void {
    const write = (values: Values): string => JSON.stringify(toContent(values))
    watch(getRecord, () => {
      if (isSaving.value) return
      const isStored = write(begin()) === write(values.value) // perhaps by a save whose answer was lost
      if (isStored) settle()
      else if (isChanged.value) settle(begin())
      else restart()
    })
  }

  /** Asks before typed text is lost. */
  const mayLeave = useUnsavedInput({
    isChanged: () => isChanged.value || isUploading(),
    giveUp: () => settle(),
    mustWait: () => question !== undefined && isSaving.value,
    question,
  })
  onScopeDispose(registerUnsafeWork(() => isSaving.value))

  return { values, errors, isChanged, isSaving, restart, follow, check, submit, mayLeave }
}
