import { useEventListener } from '@vueuse/core'
import { watch, type Ref } from 'vue'

import { isEditableTextField } from './keyboard'
import { moveFocus } from './moveFocus'

interface ShownList {
  area: Readonly<Ref<HTMLElement | null>>
  /** The CSS selector of the list's rows. */
  row: string
  /** Whether the list shows the results for the current search text. */
  isCurrent: () => boolean
  /** Starts the search without waiting for a pause in typing. */
  search: () => void
  /** Whether Enter picks the only row at once. False where a second Enter would trigger the next step. */
  takesOnlyRow?: boolean
}

/** Picks rows by keyboard. Keys pressed before the search has finished are applied to its results. */
export function useListKeys({
  area,
  row: rowSelector,
  isCurrent,
  search,
  takesOnlyRow = true,
}: ShownList) {
  let waiting: string[] = []
  let origin: Element | null = null

  /** Enter picks the focused row or the only one; with several rows it focuses the first. */
  function act(key: string): void {
    const rows = area.value?.querySelectorAll<HTMLElement>(rowSelector) ?? []
    const row =
      takesOnlyRow && rows.length === 1
        ? rows[0]
        : document.activeElement?.closest<HTMLElement>(rowSelector)
    if (key === 'Enter' && row) row.click()
    else moveFocus(area.value, rowSelector, key === 'ArrowUp' ? -1 : 1)
  }

  watch(
    isCurrent,
    (isThere) => {
      if (!isThere) return
      const keys = document.activeElement === origin ? waiting : []
      waiting = []
      keys.forEach(act)
    },
    { flush: 'post' },
  )

  // The "input" event also covers pasted and dictated text.
  useEventListener(area, 'input', () => (waiting = []))

  return function press(event: KeyboardEvent): void {
    const { key, isComposing } = event
    const isMeant =
      key === 'ArrowDown' ||
      key === 'ArrowUp' ||
      (key === 'Enter' && isEditableTextField(document.activeElement)) // on other elements Enter is a click
    if (!isMeant || isComposing) return
    event.preventDefault()
    if (isCurrent()) return act(key)
    origin = document.activeElement
    waiting.push(key)
    search()
  }
}
