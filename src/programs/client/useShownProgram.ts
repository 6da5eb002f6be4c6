import { computed, ref, watch, type Ref } from 'vue'

import { findCurrentProgram, type ProgramSummary } from '@/domain/program'

/** The program chosen by the trainer, by default the client's current one. */
export function useShownProgram(programs: Readonly<Ref<readonly ProgramSummary[] | undefined>>) {
  const chosenId = ref('')
  /** A program that was just created, and may be missing in the cached list. */
  const newId = ref('')
  /** An imported program, which may have been deleted since. */
  const importedId = ref('')

  watch([programs, importedId], ([list, imported]) => {
    if (imported && list?.some(({ id }) => id === imported)) show(imported)
    if (!list || !chosenId.value) return
    if (list.some(({ id }) => id === chosenId.value)) newId.value = ''
    else if (newId.value !== chosenId.value) chosenId.value = ''
  })

  function show(id: string, isNew = false): void {
    chosenId.value = id
    newId.value = isNew ? id : ''
    importedId.value = ''
  }

  return {
    programId: computed(
      () => chosenId.value || (findCurrentProgram(programs.value ?? [])?.id ?? ''),
    ),
    show: (id: string) => show(id),
    showNew: (id: string) => show(id, true),
    /** Shows the program as soon as the list contains it. */
    showImported: (id: string) => void (importedId.value = id),
  }
}
