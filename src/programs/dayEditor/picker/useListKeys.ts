import { useEventListener } from '@vueuse/core'
import { watch, type Ref } from 'vue'

import { isEditableTextField } from '@/ui/keyboard'
import { moveFocus } from '@/ui/moveFocus'

const ROW = '[data-exercise]'

interface ShownList {
  area: Readonly<Ref<HTMLElement | null>>
  /** Whether the list answers what is looked for now. */
  isCurrent: () => boolean
  /** Looks at once for what was typed. */
  search: () => void
}

/** Picks by keyboard. Keys that are quicker than the list wait until it shows what was typed. */
export function useListKeys({ area, isCurrent, search }: ShownList) {
  let waiting: string[] = []
  let origin: Element | null = null

  /** Enter takes the exercise that has the focus, or the only one; among several it leads to the first. */
  function act(key: string): void {
    const rows = area.value?.querySelectorAll<HTMLElement>(ROW) ?? []
    const row = rows.length === 1 ? rows[0] : document.activeElement?.closest<HTMLElement>(ROW)
    if (key === 'Enter' && row) row.click()
    else moveFocus(area.value, ROW, key === 'ArrowUp' ? -1 : 1)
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
