import { inject, provide, type InjectionKey, type Ref } from 'vue'

import type { useWrite } from '@/core/queryHooks'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { ClientFeedbackMode, ProgramPlan } from '@/domain/program'
import type { NewAlternative, NewEntry, NewExerciseGroup } from '@/domain/programRequests'

import type { OfDay, OfEntry, OfSubstitution } from '../programWrites'

type Write<Variables> = ReturnType<typeof useWrite<Variables, unknown>>

/** What the day editor works on, and how it is written: a client's program or a template. */
export interface DayEditorScope {
  /** Templates hold no loads: weight, effort and heart rate come with the client. */
  mode: 'program' | 'blueprint'
  plan: Ref<ProgramPlan>
  isFrequency: Ref<boolean>
  feedbackMode: Ref<ClientFeedbackMode>

  addExercise: Write<OfDay & { data: NewEntry }>
  removeExercise: Write<OfEntry>
  reorderExercises: Write<OfDay & { orderedEntryIds: string[] }>
  updatePrescription: Write<OfEntry & { data: PrescriptionSavePayload }>

  createGroup: Write<OfDay & { data: NewExerciseGroup }>
  dissolveGroup: Write<OfDay & { groupId: string }>
  removeFromGroup: Write<OfEntry & { groupId: string }>

  addAlternative: Write<OfEntry & { data: NewAlternative }>
  updateAlternative: Write<OfSubstitution & { data: PrescriptionSavePayload }>
  removeAlternative: Write<OfSubstitution>
  promoteAlternative: Write<OfSubstitution>
}

const scopeKey: InjectionKey<DayEditorScope> = Symbol('day editor')

export const provideDayEditorScope = (scope: DayEditorScope): void => provide(scopeKey, scope)

export function useDayEditorScope(): DayEditorScope {
  const scope = inject(scopeKey)
  if (!scope) throw new Error('Outside of a day editor')
  return scope
}
