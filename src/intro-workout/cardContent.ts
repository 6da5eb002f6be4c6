/*
 * Carries an intro entry to the workout's exercise card and its sets back again. On the way back,
 * figures that merely stand ready are emptied before the sets are normalized for the simple
 * feedback mode. After that each set gets a number from its position, a missing id is generated,
 * zero weight or reps become null and slips are left out.
 */
import type { IntroEntry, IntroSet } from '@/domain/client'
import type { ExerciseType } from '@/domain/exercise'
import { leaveOutSlips } from '@/domain/introSet'
import { emptyPrescription } from '@/domain/prescription'
import { ClientFeedbackMode, type ProgramDayEntry } from '@/domain/program'
import { IntensityTechnique } from '@/domain/technique'
import { emptySet, type WorkoutSet } from '@/domain/workout'
import { normalizeSetsForFeedbackMode } from '@/workout/feedbackMode'

/** A program entry without targets, for the workout's exercise card. */
export function toProgramEntry({ id, order, exercise, sets }: IntroEntry): ProgramDayEntry {
  // The two source ids and `videoKey` are taken out so that the spread below doesn't carry them
  // into the program entry. The trainer's exercise id comes first for `originalExerciseId`, then
  // the system one, then the entry's own id. An entry without sets still prescribes one, since
  // `Math.max(1, 0)` is 1.
  const { trainerExerciseId, systemExerciseId, videoKey: _, ...details } = exercise
  return {
    ...details,
    id,
    order,
    originalExerciseId: trainerExerciseId ?? systemExerciseId ?? id,
    videoFileUrl: null,
    exerciseGroupId: null,
    note: null,
    prescription: { ...emptyPrescription(), sets: Math.max(1, sets.length) },
    intensityTechniqueId: IntensityTechnique.None,
    intensityTechniqueName: 'None',
    individualSetPrescriptions: [],
  }
}

/** Empty fields become null, not 0, and so do figures that only stand ready in an added set. */
export const toIntroSets = (
  shown: readonly (WorkoutSet & { id?: string; standsReady?: boolean })[],
  exerciseTypeId: ExerciseType,
): IntroSet[] =>
  normalizeSetsForFeedbackMode(
    shown.map((set) => (set.standsReady ? { ...emptySet(set.setNumber), id: set.id } : set)),
    ClientFeedbackMode.Simple,
    exerciseTypeId,
  ).map(({ id = crypto.randomUUID(), weight, reps, feedbackModeId = null, ...set }, index) =>
    leaveOutSlips({
      ...set,
      id,
      setNumber: index + 1,
      weight: weight || null,
      reps: reps || null,
      feedbackModeId,
    }),
  )
