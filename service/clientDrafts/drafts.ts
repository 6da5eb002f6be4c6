/*
 * Stores client drafts and holds the steps that the draft routes share. Rows keep bare ids, and
 * describeDraft adds the names and labels when a draft is read. snapshotOf copies an exercise into
 * the shape of an intro entry, and changeEntries writes back the whole entry list with fresh
 * numbering.
 */
import {
  type ClientDraft,
  type IntroEntry,
  type IntroExerciseSnapshot,
  CLIENT_GOAL_LABELS,
  CLIENT_LEVEL_LABELS,
  ClientDraftStatus,
} from '@/domain/client'

import { describeDetails, exercises, findSystemExercise } from '../exercises/library'
import { fullName } from '../people'
import { table } from '../store'

/**
 * The omitted names are worked out from the other fields on reading, so they can't go stale when a
 * name or status changes.
 */
export interface ClientDraftRow extends Omit<
  ClientDraft,
  'fullName' | 'statusName' | 'goalName' | 'levelName'
> {
  trainerId: string
}

export const clientDrafts = table<ClientDraftRow>('clientDrafts')

const STATUS_LABELS: Record<ClientDraftStatus, string> = {
  [ClientDraftStatus.InProgress]: 'В работе',
  [ClientDraftStatus.Completed]: 'Завершена',
  [ClientDraftStatus.Converted]: 'Конвертирована',
}

/**
 * The trainer's id is dropped from the result. A goal or level without a label gives null.
 */
export function describeDraft(row: ClientDraftRow): ClientDraft {
  const { trainerId: _, ...draft } = row
  return {
    ...draft,
    fullName: fullName(draft),
    statusName: STATUS_LABELS[draft.statusId],
    goalName: CLIENT_GOAL_LABELS[draft.goalId] ?? null,
    levelName: CLIENT_LEVEL_LABELS[draft.levelId] ?? null,
  }
}

/** The intro workout keeps this copy, even if the exercise in the library is changed later. */
export function snapshotOf(
  trainerId: string,
  source: 'trainer' | 'system',
  exerciseId: string,
): IntroExerciseSnapshot | undefined {
  if (source === 'system') {
    const exercise = findSystemExercise(exerciseId)
    if (!exercise) return undefined
    // The aliases are left out of the copy, while the remaining details go in unchanged.
    const { id: systemExerciseId, name: exerciseName, aliases: _, ...details } = exercise
    const ids = { trainerExerciseId: null, systemExerciseId }
    return { ...ids, exerciseName, ...details, videoUrl: null, videoKey: null }
  }
  const exercise = exercises.get(exerciseId)
  // This covers a missing exercise as well as one of another trainer, since undefined doesn't
  // equal the trainer's id.
  if (exercise?.trainerId !== trainerId) return undefined
  const { name: exerciseName, videoUrl, videoKey } = exercise
  const ids = { trainerExerciseId: exerciseId, systemExerciseId: null }
  return { ...ids, exerciseName, ...describeDetails(exercise), videoUrl, videoKey }
}

/**
 * The position in the array decides the order, and any order already in the entries is
 * overwritten. Removing the second of three entries leaves 1 and 3, which become 1 and 2.
 */
export function changeEntries(draft: ClientDraftRow, entries: IntroEntry[]): void {
  const ordered = entries.map((entry, index) => ({ ...entry, order: index + 1 }))
  clientDrafts.update(draft.id, { introProtocol: { ...draft.introProtocol, entries: ordered } })
}
