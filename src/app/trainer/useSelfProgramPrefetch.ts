import type { MaybeRefOrGetter } from 'vue'

import { useSelfProgram } from '@/programs/selfPrograms'
import { useProgramDays } from '@/workout/dayResults'
import { selfScope } from '@/workout/scope'

/** Keeps the trainer's own program at hand: they may want to train where there is no network. */
export function useSelfProgramPrefetch(enabled: MaybeRefOrGetter<boolean>): void {
  useProgramDays(selfScope, useSelfProgram(enabled).data, enabled)
}
