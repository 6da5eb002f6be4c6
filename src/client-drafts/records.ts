/*
 * Builds the plain records that client drafts consist of: a new draft, its row for lists, an empty
 * set and the copy of an exercise that goes into the intro workout. The functions read no stored
 * state and save nothing, so their callers put the results into a draft and store it. A new
 * draft's id comes from the caller, while an empty set makes its own.
 */
import {
  CLIENT_GOAL_LABELS,
  CLIENT_LEVEL_LABELS,
  ClientDraftStatus,
  type ClientDraft,
  type ClientDraftListItem,
  type IntroExerciseSnapshot,
  type IntroSet,
} from '@/domain/client'
import { ExerciseType, type Exercise, type SystemExercise } from '@/domain/exercise'

export interface DraftName {
  firstName: string
  lastName: string | null
}

/**
 * Typed over the whole enum, so a status added there doesn't compile until it is named here.
 */
const STATUS_NAMES: Readonly<Record<ClientDraftStatus, string>> = {
  [ClientDraftStatus.InProgress]: 'В работе',
  [ClientDraftStatus.Completed]: 'Завершена',
  [ClientDraftStatus.Converted]: 'Конвертирована',
}

/**
 * Spread this into a draft at a status change: the id and its name then can't drift apart.
 */
export const withStatus = (statusId: ClientDraftStatus) => ({
  statusId,
  statusName: STATUS_NAMES[statusId],
})

/**
 * The goal and level that a new draft starts with. Both numbers also look up the label stored
 * beside them.
 */
const HEALTH = 4
const BEGINNER = 1

export function newClientDraft(id: string, name: DraftName): ClientDraft {
  // Taken once, so that `createdOnUtc` and the intro's `startedOnUtc` are exactly equal.
  const now = new Date().toISOString()
  const firstName = name.firstName.trim()
  // `||` rather than `??`, because a last name of blanks is trimmed to '' and has to become null
  // as well. " Anna " with "  " thus gives the full name "Anna", without a blank at its end.
  const lastName = name.lastName?.trim() || null
  return {
    id,
    firstName,
    lastName,
    fullName: lastName ? `${firstName} ${lastName}` : firstName,
    ...withStatus(ClientDraftStatus.InProgress),
    age: null,
    height: null,
    startWeight: null,
    contraindications: [],
    goalId: HEALTH,
    goalName: CLIENT_GOAL_LABELS[HEALTH] ?? null,
    levelId: BEGINNER,
    levelName: CLIENT_LEVEL_LABELS[BEGINNER] ?? null,
    trainerNote: null,
    introProtocol: { startedOnUtc: now, completedOnUtc: null, entries: [] },
    convertedClientId: null,
    createdOnUtc: now,
    completedOnUtc: null,
    convertedOnUtc: null,
  }
}

export function toClientDraftListItem(draft: ClientDraft): ClientDraftListItem {
  const { id, firstName, lastName, fullName, statusId, statusName } = draft
  const { createdOnUtc, completedOnUtc, convertedClientId, introProtocol } = draft
  const person = { id, firstName, lastName, fullName, statusId, statusName }
  // A list row carries the number of exercises only, not the entries.
  const exerciseCount = introProtocol.entries.length
  return { ...person, exerciseCount, createdOnUtc, completedOnUtc, convertedClientId }
}

/** A set without any figure; null means "not recorded", unlike 0. */
export const emptyIntroSet = (setNumber: number): IntroSet => ({
  id: crypto.randomUUID(),
  setNumber,
  weight: null,
  reps: null,
  rpe: null,
  rir: null,
  durationSeconds: null,
  distanceMeters: null,
  avgHr: null,
  maxHr: null,
  holdSeconds: null,
  difficulty: null,
  feedbackModeId: null,
})

/** An exercise of the trainer's own library or of the base library. */
export type PickedExercise =
  | { source: 'trainer'; exercise: Exercise }
  | { source: 'system'; exercise: SystemExercise }

/** The intro workout keeps this copy, even if the exercise in the library is changed later. */
export function snapshotOf({ source, exercise }: PickedExercise): IntroExerciseSnapshot {
  const { exerciseTypeName, muscleGroups, equipmentTypeId, equipmentTypeName } = exercise
  // Decides which one of the two ids is filled; the other is null. Videos are copied only from the
  // trainer's own exercises.
  const isOwn = source === 'trainer'
  return {
    trainerExerciseId: isOwn ? exercise.id : null,
    systemExerciseId: isOwn ? null : exercise.id,
    exerciseName: exercise.name,
    exerciseTypeId: exercise.exerciseTypeId ?? ExerciseType.Strength,
    exerciseTypeName,
    muscleGroups: muscleGroups.map(({ id, name }) => ({ id, name })),
    equipmentTypeId,
    equipmentTypeName,
    description: exercise.description,
    videoUrl: isOwn ? exercise.videoUrl : null,
    videoKey: isOwn ? exercise.videoKey : null,
  }
}
