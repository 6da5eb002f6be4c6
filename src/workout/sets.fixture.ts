import { emptySet, type WorkoutResult, type WorkoutSet } from '@/domain/workout'

/** An empty set with the given values. */
export const createSet = (changes: Partial<WorkoutSet> = {}): WorkoutSet => ({
  ...emptySet(1),
  ...changes,
})

/** An exercise done as prescribed. */
export const createResult = (changes: Partial<WorkoutResult> = {}): WorkoutResult => ({
  id: 'result',
  exerciseEntryId: 'bench-press',
  recordedDate: '2030-05-01',
  recordedBy: 'Анна Соколова',
  status: 'Completed',
  sets: [],
  note: null,
  feedback: null,
  createdOnUtc: '2030-05-01T10:00:00Z',
  modifiedOnUtc: null,
  isDeload: false,
  deloadReasonId: null,
  attachments: [],
  performedExercise: null,
  substitutionReason: null,
  ...changes,
})
