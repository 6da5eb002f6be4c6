import { computed, ref, watch, type Ref } from 'vue'

import { findCurrentProgram, type ProgramSummary } from '@/domain/program'

/** The program that the trainer has chosen, else the client's current one. */
export function useShownProgram(programs: Readonly<Ref<readonly ProgramSummary[] | undefined>>) {
  const chosenId = ref('')
  /** Just created: an older answer without it says nothing. */
  const newId = ref('')

  watch(programs, (list) => {
    if (!list || !chosenId.value) return
    if (list.some(({ id }) => id === chosenId.value)) newId.value = ''
    else if (newId.value !== chosenId.value) chosenId.value = ''
  })

  return {
    programId: computed(
      () => chosenId.value || (findCurrentProgram(programs.value ?? [])?.id ?? ''),
    ),
    show(id: string): void {
      chosenId.value = id
      newId.value = ''
    },
    showNew(id: string): void {
      chosenId.value = id
      newId.value = id
    },
  }
}
