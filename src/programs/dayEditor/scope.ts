import { inject, provide, type InjectionKey, type Ref } from 'vue'

import type { ClientFeedbackMode, ProgramPlan } from '@/domain/program'

import { useEntryMutations } from '../entryMutations'
import type { PlanMode } from '../plans'

/** What the day editor works on: a client's program or a template. */
export interface EditedPlan {
  mode: PlanMode
  plan: Ref<ProgramPlan>
  isFrequency: Ref<boolean>
  feedbackMode: Ref<ClientFeedbackMode>
}

export type DayEditorScope = EditedPlan & ReturnType<typeof useEntryMutations>

const scopeKey: InjectionKey<DayEditorScope> = Symbol('day editor')

export function provideDayEditorScope(edited: EditedPlan): DayEditorScope {
  const scope = { ...edited, ...useEntryMutations(edited.mode) }
  provide(scopeKey, scope)
  return scope
}

export function useDayEditorScope(): DayEditorScope {
  const scope = inject(scopeKey)
  if (!scope) throw new Error('Outside of a day editor')
  return scope
}
