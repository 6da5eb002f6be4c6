import { computed, nextTick, reactive, toValue, type MaybeRefOrGetter } from 'vue'

import { focusFirstFault } from '@/ui/focusFirstFault'

type Faults = Readonly<Record<string, string | undefined>>

/**
 * Error messages of a form whose button is disabled until all fields are valid. A field's error is shown
 * after the field was left. Fields are identified by `data-field`.
 */
export function useFieldFaults(faults: MaybeRefOrGetter<Faults>) {
  const left = reactive(new Set<string>())
  const found = computed(() => Object.entries(toValue(faults)).filter(([, fault]) => fault))

  function leave({ target, relatedTarget }: FocusEvent): void {
    const field = target instanceof Element && target.closest<HTMLElement>('[data-field]')
    const isStillThere = relatedTarget instanceof Node && field && field.contains(relatedTarget)
    if (field && !isStillThere) left.add(field.dataset.field ?? '')
  }

  return {
    isComplete: computed(() => found.value.length === 0),
    errors: computed<Faults>(() =>
      Object.fromEntries(found.value.filter(([name]) => left.has(name))),
    ),
    leave,
    /** On Enter in an incomplete form, shows the errors and focuses the first one. */
    async explain({ target, currentTarget }: Event): Promise<void> {
      if (found.value.length === 0 || !(target instanceof HTMLInputElement)) return
      for (const [name] of found.value) left.add(name)
      await nextTick()
      focusFirstFault(currentTarget)
    },
  }
}
