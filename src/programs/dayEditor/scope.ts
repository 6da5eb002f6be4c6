import { inject, provide, type InjectionKey, type Ref } from 'vue'
import type { RouteLocationRaw } from 'vue-router'

import type { ClientFeedbackMode, ProgramPlan, TrainingDay } from '@/domain/program'

import { useEntryMutations } from '../entryMutations'
import type { PlanScope } from '../plans'
import { useNewEntries } from './useNewEntries'

/** What the day editor works on, and all that differs for it. */
export interface EditedPlan extends PlanScope {
  plan: Ref<ProgramPlan>
  isFrequency: Ref<boolean>
  feedbackMode: Ref<ClientFeedbackMode>
  canRemoveDays: Ref<boolean>
  /** Where the trainer records what is done on a day; undefined while nobody trains by the plan. */
  toWorkout: (day: TrainingDay) => RouteLocationRaw | undefined
}

export type DayEditorScope = EditedPlan &
  ReturnType<typeof useEntryMutations> & { newEntries: ReturnType<typeof useNewEntries> }

const scopeKey: InjectionKey<DayEditorScope> = Symbol('day editor')

export function provideDayEditorScope(edited: EditedPlan): DayEditorScope {
  const mutations = useEntryMutations(edited)
  const scope = { ...edited, ...mutations, newEntries: useNewEntries(edited, mutations) }
  provide(scopeKey, scope)
  return scope
}

export function useDayEditorScope(): DayEditorScope {
  const scope = inject(scopeKey)
  if (!scope) throw new Error('Outside of a day editor')
  return scope
}
