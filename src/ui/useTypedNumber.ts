import { unrefElement, useEventListener, type MaybeElement } from '@vueuse/core'
import { computed, ref, watch, watchPostEffect, type Ref } from 'vue'

import { readNumber, type Unit } from '@/domain/typedNumbers'

interface NumberField {
  unit: () => Unit | undefined
  /** What the field holds. */
  value: () => number | null
  /** What else is wrong with the field, such as a number that must not be missing. */
  findFault?: () => string | undefined
}

/**
 * The text of a number field. It stays as it is typed until the field is left: "7," may become "7,5",
 * and "12" may become "1". One that can't be read stays for good, and keeps its form from being sent.
 */
export function useTypedNumber(
  field: Readonly<Ref<MaybeElement>>,
  { unit, value, findFault = () => undefined }: NumberField,
) {
  /** Null while the field shows the number that it holds. */
  const typed = ref<string | null>(null)
  const isReadable = computed(() => readNumber(typed.value ?? '', unit()) !== undefined)
  const fault = computed(() => (isReadable.value ? findFault() : 'Введите число'))
  const isBeingTyped = ref(false)
  const isRefused = ref(false)
  watch(fault, () => (isRefused.value = false))

  watchPostEffect(() => {
    const input = unrefElement(field)
    if (input instanceof HTMLInputElement) input.setCustomValidity(fault.value ?? '')
  })
  useEventListener(
    () => unrefElement(field),
    'invalid',
    (event) => {
      event.preventDefault()
      isRefused.value = true
    },
  )

  function type(text: string): number | null | undefined {
    typed.value = text
    isBeingTyped.value = true
    return readNumber(text, unit())
  }

  function leave(): void {
    isBeingTyped.value = false
    if (isReadable.value) typed.value = null
  }

  return {
    typed,
    type,
    leave,
    /** What is missing may still be typed, but a wrong number is wrong once its field is left. */
    isWrong: computed(() => {
      const isNumber = value() !== null || !isReadable.value
      return isRefused.value || (!isBeingTyped.value && isNumber && fault.value !== undefined)
    }),
    /** Said once somebody has tried to send it: below a field that is left it would move the buttons. */
    error: computed(() => (isRefused.value ? fault.value : undefined)),
  }
}

/** Whether all numbers in a form can be sent; the first one that can't gets the focus and says why. */
export function checkNumbers(form: Element | null): boolean {
  const wrong = [...(form?.querySelectorAll('input') ?? [])].filter(
    (input) => input.willValidate && input.validity.customError,
  )
  for (const input of wrong) input.checkValidity()
  wrong[0]?.focus()
  return wrong.length === 0
}
