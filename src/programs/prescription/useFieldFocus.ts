import { onMounted, onUnmounted, type Ref } from 'vue'

import { useBreakpoints } from '@/ui/breakpoints'

import { findField, type PrescriptionCell } from './prescriptionCells'

/** Of minutes and seconds, those are typed anew that are there. */
function findFilledPart(field: HTMLElement | null): HTMLElement | null {
  const parts = field?.closest('[data-parts]')?.querySelectorAll('input') ?? []
  return [...parts].find(({ value }) => Number(value) > 0) ?? field
}

/** The focus goes along into the fields that open, and back to the pencil when they close. */
export function useFieldFocus(
  form: Readonly<Ref<HTMLElement | null>>,
  pressedCell: PrescriptionCell | undefined,
): void {
  const { isDesktop } = useBreakpoints()
  let card: Element | null | undefined

  function findFirst(area: HTMLElement): HTMLElement | null {
    if (pressedCell) return findField(area, pressedCell)
    // On a phone the keyboard would cover the day.
    return area.querySelector(isDesktop.value ? 'input' : 'button')
  }

  onMounted(() => {
    card = form.value?.parentElement
    card?.scrollIntoView({ block: 'nearest' })
    const first = findFilledPart(form.value && findFirst(form.value))
    first?.focus({ preventScroll: !pressedCell })
    // What is typed takes the place of what is there, as after a Tab.
    if (first instanceof HTMLInputElement) first.select()
  })
  onUnmounted(() => {
    if (document.activeElement !== document.body) return
    card?.querySelector<HTMLElement>('[data-edit]')?.focus({ preventScroll: true })
  })
}
