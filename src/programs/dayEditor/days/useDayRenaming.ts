import { nextTick, shallowRef, type Ref } from 'vue'

import type { DayActions } from './useDayActions'

/** Renames days in place. A refused name stays in its field. */
export function useDayRenaming(actions: DayActions, opener: Readonly<Ref<HTMLElement | null>>) {
  /** The day whose name field is open, with the initial text. */
  const renamed = shallowRef<{ dayId: string; text: string } | null>(null)

  async function leave(text: string | null): Promise<void> {
    const dayId = renamed.value?.dayId
    renamed.value = null
    await nextTick()
    if (document.activeElement === document.body) opener.value?.focus()
    if (dayId === undefined || text === null) return
    if (!(await actions.rename(dayId, text))) renamed.value ??= { dayId, text }
  }

  return { renamed, leave }
}
