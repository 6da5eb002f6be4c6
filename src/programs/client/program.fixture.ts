/*
 * Builds training days and one complete active program that tests vary by spreading changes over
 * them.
 */
import type { AssignedProgram, TrainingDay } from '@/domain/program'

export const dayOf = (id: string, changes: Partial<TrainingDay> = {}): TrainingDay => ({
  id,
  name: id,
  order: 1,
  dayOfWeek: null,
  timesPerWeek: null,
  exercises: [],
  ...changes,
})

/**
 * Only day `a` has a weekday. Three days over 8 weeks make 24, of which 6 are completed.
 */
export const strength: AssignedProgram = {
  id: 'strength',
  clientId: 'anna',
  name: 'Сила',
  status: 'Active',
  split: 'Upper/Lower',
  clientFeedbackModeId: 1,
  scheduleModeId: 1,
  duration: { startDate: '2025-02-03', endDate: '2025-03-30', weeks: 8 },
  completionRate: { completedDays: 6 },
  trainingDays: [dayOf('a', { dayOfWeek: 5 }), dayOf('b'), dayOf('c')],
  trainerComments: [],
  allowClientAdHocSubstitutions: false,
  clientAdHocSubstitutionFeatureAvailable: true,
  concurrencyVersion: 4,
}
