/*
 * Joins the edited plan with its mutations and the exercises being added, and shares the result
 * with the components below. One component calls provideDayEditorScope during its setup; its
 * descendants call useDayEditorScope in theirs.
 */
import { inject, provide, type InjectionKey, type Ref } from 'vue'
import type { RouteLocationRaw } from 'vue-router'

import type { ClientFeedbackMode, ProgramPlan, TrainingDay } from '@/domain/program'

import { useEntryMutations } from '../entryMutations'
import type { PlanScope } from '../plans'
import { useNewEntries } from './useNewEntries'

/** The edited plan, with the differences between clients' programs, own programs and templates. */
export interface EditedPlan extends PlanScope {
  plan: Ref<ProgramPlan>
  isFrequency: Ref<boolean>
  feedbackMode: Ref<ClientFeedbackMode>
  canRemoveDays: Ref<boolean>
  /** The page for recording a workout; undefined unless the program is active. */
  toWorkout: (day: TrainingDay) => RouteLocationRaw | undefined
}

export type DayEditorScope = EditedPlan &
  ReturnType<typeof useEntryMutations> & { newEntries: ReturnType<typeof useNewEntries> }

const scopeKey: InjectionKey<DayEditorScope> = Symbol('day editor')

export function provideDayEditorScope(edited: EditedPlan): DayEditorScope {
  const mutations = useEntryMutations(edited)
  // The mutations come first because new entries are sent through their addExercise.
  const scope = { ...edited, ...mutations, newEntries: useNewEntries(edited, mutations) }
  provide(scopeKey, scope)
  // Returned as well, since a component can't inject what it has provided itself.
  return scope
}

export function useDayEditorScope(): DayEditorScope {
  const scope = inject(scopeKey)
  // Fails at once here instead of later on a missing field.
  if (!scope) throw new Error('Outside of a day editor')
  return scope
}
