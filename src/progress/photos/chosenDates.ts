import { computed, ref, type WritableComputedRef } from 'vue'

import type { LocalDate } from '@/core/dates'

export type Side = 'before' | 'after'

export const SIDES: readonly { id: Side; label: string }[] = [
  { id: 'before', label: 'До' },
  { id: 'after', label: 'После' },
]

export type ChosenDates = Record<Side, WritableComputedRef<LocalDate>>

/** The compared dates: by default the first and last one; a chosen date is used while it has photos. */
export function useChosenDates(dates: () => readonly LocalDate[]): ChosenDates {
  const choose = (usual: () => LocalDate | undefined) => {
    const chosen = ref<LocalDate>()
    return computed({
      get: () => dates().find((date) => date === chosen.value) ?? usual() ?? '',
      set: (date) => (chosen.value = date),
    })
  }
  return { before: choose(() => dates()[0]), after: choose(() => dates().at(-1)) }
}
