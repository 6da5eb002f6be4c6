import { onMounted, onUnmounted, type Ref } from 'vue'

import { useBreakpoints } from '@/ui/breakpoints'

import { findField, type PrescriptionCell } from './prescriptionCells'

/** For durations, the filled one of the two fields for minutes and seconds. */
function findFilledPart(field: HTMLElement | null): HTMLElement | null {
  const parts = field?.closest('[data-parts]')?.querySelectorAll('input') ?? []
  return [...parts].find(({ value }) => Number(value) > 0) ?? field
}

/** Moves the focus to the opened fields, and back to the edit button when they close. */
export function useFieldFocus(
  form: Readonly<Ref<HTMLElement | null>>,
  pressedCell: PrescriptionCell | undefined,
): void {
  const { isDesktop } = useBreakpoints()
  let card: Element | null | undefined

  function findFirst(area: HTMLElement): HTMLElement | null {
    if (pressedCell) return findField(area, pressedCell)
    // On phones a button gets the focus, since the keyboard would cover the day.
    return area.querySelector(isDesktop.value ? 'input' : 'button')
  }

  onMounted(() => {
    card = form.value?.parentElement
    card?.scrollIntoView({ block: 'nearest' })
    const first = findFilledPart(form.value && findFirst(form.value))
    first?.focus({ preventScroll: !pressedCell })
    // Selects the value, so that typing replaces it.
    if (first instanceof HTMLInputElement) first.select()
  })
  onUnmounted(() => {
    if (document.activeElement !== document.body) return
    card?.querySelector<HTMLElement>('[data-edit]')?.focus({ preventScroll: true })
  })
}
