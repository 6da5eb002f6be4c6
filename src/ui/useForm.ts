import { computed, nextTick, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'

import { showApiErrorToast } from '@/core/errorToast'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { mergeChanges } from '@/core/mergeChanges'
import { registerUnsafeWork } from '@/core/unsafeWork'

import { focusFirstFault } from './focusFirstFault'
import { checkTyping } from './useTypedNumber'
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
  /**
   * Reads the values that are stored now; undefined if the record is gone. For records that are saved as a
   * whole: what the person left alone keeps its stored value.
   */
  readStored?: () => Promise<Values | undefined>
  /** Fields that are only valid together, and so count as one value. */
  together?: readonly (readonly (keyof Values)[])[]
  /** Whether the initial values are stored, so that they needn't be sent unchanged. */
  isStored?: () => boolean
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
  readStored,
  together,
  isStored = () => readStored !== undefined,
  isUploading = () => false,
  question,
}: FormRules<Values>) {
  const values = ref(begin()) as Ref<Values>
  /** The stored values with which the form began, as JSON; newer ones don't change them. */
  let began = JSON.stringify(values.value)
  /** The newest stored values, as JSON. */
  const untouched = shallowRef(began)
  const wasSubmitted = ref(false)
  const isSaving = ref(false)
  const isChanged = computed(() => JSON.stringify(values.value) !== untouched.value)

  const faults = computed(() => findFaults(values.value))
  /** Errors are shown only after the first attempt to submit. */
  const errors = computed<Faults<Values>>(() => (wasSubmitted.value ? faults.value : {}))

  const parse = (json: string): Values => JSON.parse(json)

  /** Call this with values that are stored, as JSON. */
  function settle(stored = JSON.stringify(values.value)): void {
    began = stored
    untouched.value = stored
  }

  function restart(): void {
    values.value = begin()
    settle()
    wasSubmitted.value = false
  }

  /** Validates the form or a step of it; focuses the first invalid field and returns false on errors. */
  async function check({ currentTarget }: Pick<Event, 'currentTarget'>): Promise<boolean> {
    wasSubmitted.value = true
    if (Object.values(faults.value).some(Boolean)) {
      await nextTick()
      focusFirstFault(currentTarget)
      return false
    }
    if (currentTarget instanceof Element && !checkTyping(currentTarget)) return false
    wasSubmitted.value = false
    return true
  }

  async function readNow(): Promise<Values | undefined> {
    try {
      return await readStored?.()
    } catch (error) {
      showApiErrorToast(error, 'Сервер не ответил. Повторите.', 'Изменения не отправлены')
      throw error
    }
  }

  /** Takes over what other devices have stored wherever the person left the form alone. */
  async function takeOverStored(): Promise<void> {
    const stored = await readNow()
    if (!stored) return
    values.value = mergeChanges(values.value, { began: parse(began), stored, together })
    settle(JSON.stringify(stored))
  }

  /** Resolves to true if the values are stored. */
  async function submit({ currentTarget }: Event): Promise<boolean> {
    if (isSaving.value || !(await check({ currentTarget }))) return false
    if (isStored() && JSON.stringify(values.value) === began) {
      restart() // shows what other devices have stored since
      return true
    }
    isSaving.value = true
    try {
      await takeOverStored()
      if (readStored && !(await check({ currentTarget }))) return false
      const sent = JSON.stringify(values.value)
      await save(values.value)
      settle(sent)
      return true
    } catch (error) {
      // Only logged: the user was told.
      if (!isRequestIdentityChangedError(error)) console.warn('[form] not saved:', error)
      return false
    } finally {
      isSaving.value = false
    }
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
      const isSaved = write(begin()) === write(values.value) // e.g. although the answer was lost
      if (isSaved) settle()
      else if (isChanged.value) untouched.value = JSON.stringify(begin())
      else restart()
    })
  }

  /** Whether the form was closed for good. Nobody is asked about what is left in it. */
  const isAside = ref(false)
  const mayLeave = useUnsavedInput({
    isChanged: () => !isAside.value && (isChanged.value || isUploading()),
    giveUp: () => void (untouched.value = JSON.stringify(values.value)),
    mustWait: () => question !== undefined && isSaving.value,
    question,
  })
  onScopeDispose(registerUnsafeWork(() => isSaving.value))

  return {
    values,
    errors,
    isChanged,
    isSaving,
    isAside,
    restart,
    follow,
    check,
    submit,
    mayLeave,
  }
}
