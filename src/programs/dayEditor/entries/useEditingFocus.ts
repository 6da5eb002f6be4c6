import { watch, type Ref } from 'vue'

import { useBreakpoints } from '@/ui/breakpoints'

/** The focus goes along into the fields that open, and back to the pencil when they close. */
export function useEditingFocus(editingEntryId: Readonly<Ref<string | null>>): void {
  const { isDesktop } = useBreakpoints()

  watch(
    editingEntryId,
    (id, previousId) => {
      const card = document.getElementById(`entry-${id ?? previousId}`)
      if (id !== null) {
        card?.scrollIntoView({ block: 'nearest' })
        // On a phone the keyboard would cover the day.
        const first = isDesktop.value ? 'form input' : 'form button'
        card?.querySelector<HTMLElement>(first)?.focus({ preventScroll: true })
      } else if (document.activeElement === document.body) {
        card?.querySelector<HTMLElement>('[data-edit]')?.focus({ preventScroll: true })
      }
    },
    { flush: 'post' },
  )
}
