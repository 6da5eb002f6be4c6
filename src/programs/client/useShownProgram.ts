import { computed, ref, watch, type Ref } from 'vue'

import { findCurrentProgram, type ProgramSummary } from '@/domain/program'

interface ClientPrograms {
  programs: Readonly<Ref<readonly ProgramSummary[] | undefined>>
  /** Whether the service has just answered with this list; a cached one may lack programs. */
  isCurrent: Readonly<Ref<boolean>>
  getClientId: () => string
  /** The program that the address names, if any; the first to be shown. */
  getLinkedId: () => string
}

/** The program chosen by the trainer, by default the client's current one. */
export function useShownProgram({ programs, isCurrent, getClientId, getLinkedId }: ClientPrograms) {
  const chosenId = ref('')
  /** A program that was just created here or elsewhere, and may be missing in the list. */
  const newId = ref('')
  /** An imported program, which may have been deleted since. */
  const importedId = ref('')

  const defaultId = computed(() => findCurrentProgram(programs.value ?? [])?.id ?? '')

  function show(id: string, isNew = false): void {
    chosenId.value = id
    newId.value = isNew ? id : ''
    importedId.value = ''
  }

  watch(getClientId, () => show(getLinkedId(), true), { immediate: true })

  watch(
    [programs, isCurrent, chosenId, importedId],
    () => {
      const has = (id: string): boolean => programs.value?.some((known) => known.id === id) ?? false
      if (importedId.value && has(importedId.value)) show(importedId.value)
      if (has(chosenId.value)) newId.value = ''
      else if (isCurrent.value && newId.value !== chosenId.value) chosenId.value = ''
      // From now on it stays, so that nobody goes on typing in another program.
      if (isCurrent.value && !chosenId.value) chosenId.value = defaultId.value
    },
    { immediate: true },
  )

  return {
    programId: computed(() => chosenId.value || defaultId.value),
    show: (id: string) => show(id),
    showNew: (id: string) => show(id, true),
    /** Shows the program as soon as the list contains it. */
    showImported: (id: string) => void (importedId.value = id),
  }
}
