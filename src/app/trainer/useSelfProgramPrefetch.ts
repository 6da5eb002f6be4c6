import type { MaybeRefOrGetter } from 'vue'

import { useSelfProgram } from '@/programs/selfPrograms'
import { useProgramDays } from '@/workout/dayResults'
import { selfScope } from '@/workout/scope'

/** Caches the trainer's own program, since they may train without a network. */
export function useSelfProgramPrefetch(enabled: MaybeRefOrGetter<boolean>): void {
  useProgramDays(selfScope, useSelfProgram(enabled).data, enabled)
}
