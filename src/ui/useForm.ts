import { computed, nextTick, onScopeDispose, ref, shallowRef, type Ref } from 'vue'

import { registerUnsafeWork } from '@/core/unsafeWork'

import { useConfirmDialog } from './confirm'

type Faults<Values> = Partial<Record<keyof Values, string>>

interface FormRules<Values> {
  /** What the form begins with, asked at every start. */
  begin: () => Values
  /** What is wrong with the values, by field. */
  findFaults?: (values: Values) => Faults<Values>
  /** Gets values without faults. What it fails with is its own to show. */
  save: (values: Values) => unknown
}

/** Typed values on their way to a write: kept until they are saved or given up on purpose. */
export function useForm<Values extends object>({
  begin,
  findFaults = () => ({}),
  save,
}: FormRules<Values>) {
  const { confirm } = useConfirmDialog()
  const values = ref(begin()) as Ref<Values>
  const untouched = shallowRef(JSON.stringify(values.value))
  const wasSubmitted = ref(false)

  const isChanged = computed(() => JSON.stringify(values.value) !== untouched.value)
  onScopeDispose(registerUnsafeWork(() => isChanged.value))

  const faults = computed(() => findFaults(values.value))
  /** Nobody is blamed for a field before the first try to send it. */
  const errors = computed<Faults<Values>>(() => (wasSubmitted.value ? faults.value : {}))

  function restart(): void {
    values.value = begin()
    untouched.value = JSON.stringify(values.value)
    wasSubmitted.value = false
  }

  async function submit({ currentTarget }: Event): Promise<void> {
    wasSubmitted.value = true
    if (Object.values(faults.value).some(Boolean)) {
      await nextTick()
      const form = currentTarget instanceof HTMLElement ? currentTarget : document
      form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus()
      return
    }
    await save(values.value)
  }

  /** Asks before typed text is lost. */
  async function mayLeave(): Promise<boolean> {
    if (!isChanged.value) return true
    return confirm({
      title: 'Закрыть без сохранения?',
      description: 'То, что вы ввели, не сохранится.',
      confirmText: 'Закрыть',
      cancelText: 'Вернуться',
    })
  }

  return { values, errors, isChanged, restart, submit, mayLeave }
}
