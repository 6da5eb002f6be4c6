import { nextTick, useTemplateRef, type Ref } from 'vue'

import type { TrainingDay } from '@/domain/program'

interface Place {
  focus: () => void
}

/** Open dialogs and menus, which handle Escape themselves. */
const LAYER = '[data-dismissable-layer]'

/** Moves the keyboard focus between the days and the exercises of the selected one. */
export function useDayFocus(
  selectedDay: Readonly<Ref<TrainingDay | undefined>>,
  show: (dayId: string) => Promise<void>,
) {
  const column = useTemplateRef<Place>('column')
  const panel = useTemplateRef<HTMLElement>('panel')
  const entries = useTemplateRef<Place>('entries')

  async function enter(dayId: string): Promise<void> {
    const isShown = (): boolean => selectedDay.value?.id === dayId
    // Keys pressed before the day is shown must not reach another day's fields.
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
