import { unrefElement, useEventListener, type MaybeElement } from '@vueuse/core'
import { computed, inject, nextTick, ref, watch, watchEffect, watchPostEffect, type Ref } from 'vue'

import { isAmbiguous, readNumber, type Unit } from '@/domain/typedNumbers'

import { TYPING_FAULT } from './typingFault'

interface NumberField {
  unit: () => Unit | undefined
  /** Whether a typed point or comma is refused. */
  isWhole: () => boolean | undefined
  /** The stored number. */
  value: () => number | null
  /** Returns further errors, such as a missing required number. */
  findFault?: () => string | undefined
}

/**
 * The text of a number field. It isn't reformatted until the field is left, so that "7," can become "7,5".
 * Invalid text is kept and prevents the form from being sent.
 */
export function useTypedNumber(
  field: Readonly<Ref<MaybeElement>>,
  { unit, isWhole, value, findFault = () => undefined }: NumberField,
) {
  /** The text being typed; null while the field shows the stored number. */
  const typed = ref<string | null>(null)
  const isSplit = computed(() => Boolean(isWhole()) && isAmbiguous(typed.value ?? '', unit()))
  const isReadable = computed(
    () => !isSplit.value && readNumber(typed.value ?? '', unit()) !== undefined,
  )
  const fault = computed(() => {
    if (isSplit.value) return 'Введите целое число без точки и запятой'
    return isReadable.value ? findFault() : 'Введите число'
  })
  const isBeingTyped = ref(false)
  const isRefused = ref(false)
  watch(fault, () => (isRefused.value = false))
  let isAnswer = false
  // What sets the number, such as a preset, also replaces a wrong text. A slider does so while the field has
  // the focus. What a form makes of the typed number doesn't count.
  watch(value, (number) => {
    const isTyped = isAnswer || number === (readNumber(typed.value ?? '', unit()) ?? null)
    if (!isBeingTyped.value || !isTyped) typed.value = null
  })

  const typingFault = inject(TYPING_FAULT, undefined)
  watchEffect(() => {
    if (typingFault) typingFault.value = isSplit.value ? fault.value : undefined
  })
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

  /** Returns null for an ambiguous number, so that no part of it is taken for the whole. */
  function type(text: string): number | null | undefined {
    typed.value = text
    isBeingTyped.value = true
    isAnswer = true
    void nextTick(() => (isAnswer = false))
    return isSplit.value ? null : readNumber(text, unit())
  }

  function leave(): void {
    isBeingTyped.value = false
    if (isReadable.value) typed.value = null
  }

  return {
    typed,
    type,
    leave,
    /** Marks a wrong number when the field is left, a missing one only when the form is submitted. */
    isWrong: computed(() => {
      const isNumber = value() !== null || !isReadable.value
      return (
        isSplit.value ||
        isRefused.value ||
        (!isBeingTyped.value && isNumber && fault.value !== undefined)
      )
    }),
    /**
     * The message, while typing or after a submit: shown on blur, it would shift the button being clicked.
     */
    error: computed(() => (isSplit.value || isRefused.value ? fault.value : undefined)),
  }
}

/**
 * Validates the fields that find their errors themselves: numbers and limited texts. Focuses the first invalid
 * one, which shows its error.
 */
export function checkTyping(form: Element | null): boolean {
  const fields = form?.querySelectorAll<HTMLInputElement>('input, textarea') ?? []
  const wrong = [...fields].filter((field) => field.willValidate && field.validity.customError)
  for (const field of wrong) field.checkValidity()
  wrong[0]?.focus()
  return wrong.length === 0
}
