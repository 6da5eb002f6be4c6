import { nextTick, useTemplateRef, type Ref } from 'vue'

import type { TrainingDay } from '@/domain/program'

interface Place {
  focus: () => void
}

/** What lies over the page takes Escape for itself. */
const LAYER = '[data-dismissable-layer]'

/** By keyboard from the days to the exercises of one, and back. */
export function useDayFocus(
  selectedDay: Readonly<Ref<TrainingDay | undefined>>,
  show: (dayId: string) => Promise<void>,
) {
  const column = useTemplateRef<Place>('column')
  const panel = useTemplateRef<HTMLElement>('panel')
  const entries = useTemplateRef<Place>('entries')

  async function enter(dayId: string): Promise<void> {
    const isShown = (): boolean => selectedDay.value?.id === dayId
    // What is typed before the day is there must not reach another one.
    panel.value?.focus({ preventScroll: true })
    if (!isShown()) await show(dayId)
    await nextTick()
    if (document.activeElement !== panel.value) return
    if (isShown()) entries.value?.focus()
    else column.value?.focus()
  }

  function leave({ defaultPrevented }: KeyboardEvent): void {
    if (!defaultPrevented && !document.querySelector(LAYER)) column.value?.focus()
  }

  return { enter, leave }
}
