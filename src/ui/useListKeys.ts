import { useEventListener } from '@vueuse/core'
import { watch, type Ref } from 'vue'

import { isEditableTextField } from './keyboard'
import { moveFocus } from './moveFocus'

interface ShownList {
  area: Readonly<Ref<HTMLElement | null>>
  /** Selects what can be picked. */
  row: string
  /** Whether the list answers what is looked for now. */
  isCurrent: () => boolean
  /** Looks at once for what was typed. */
  search: () => void
  /** Whether Enter takes the only row at once: not where a second press would go on from there. */
  takesOnlyRow?: boolean
}

/** Picks by keyboard. Keys that are quicker than the list wait until it shows what was typed. */
export function useListKeys({
  area,
  row: rowSelector,
  isCurrent,
  search,
  takesOnlyRow = true,
}: ShownList) {
  let waiting: string[] = []
  let origin: Element | null = null

  /** Enter takes the row that has the focus, or the only one; among several it leads to the first. */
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

  // However it came: typed, pasted or dictated.
  useEventListener(area, 'input', () => (waiting = []))

  return function press(event: KeyboardEvent): void {
    const { key, isComposing } = event
    const isMeant =
      key === 'ArrowDown' ||
      key === 'ArrowUp' ||
      (key === 'Enter' && isEditableTextField(document.activeElement)) // elsewhere it is a click
    if (!isMeant || isComposing) return
    event.preventDefault()
    if (isCurrent()) return act(key)
    origin = document.activeElement
    waiting.push(key)
    search()
  }
}
