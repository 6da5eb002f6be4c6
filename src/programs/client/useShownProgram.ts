import { computed, ref, watch, type Ref } from 'vue'

import { findCurrentProgram, type ProgramSummary } from '@/domain/program'

/** The program that the trainer has chosen, else the client's current one. */
export function useShownProgram(programs: Readonly<Ref<readonly ProgramSummary[] | undefined>>) {
  const chosenId = ref('')
  /** Just created: an older answer without it says nothing. */
  const newId = ref('')
  /** Imported now or earlier: it may have been deleted since. */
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
    /** Once the client has it, and not at all if that never happens. */
    showImported: (id: string) => void (importedId.value = id),
  }
}
