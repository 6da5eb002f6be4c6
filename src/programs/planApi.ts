/*
 * Sends the requests that change a plan's days, exercises, groups and alternatives, where the root
 * chooses between clients' programs, templates and the trainer's own training. `planPaths` nests
 * the addresses, `createPlanApi` turns them into calls for any root, and `createProgramApi`
 * spreads those calls and adds the ones for programs, so its type leaves out `templates`. Changes
 * go out through `post` and `put`. Their answers pass through `readJson` where a caller gets a
 * result and `readVoid` where it gets none, while deletions pass through `readGone`. No state is
 * kept between calls.
 */
import { apiClient, readGone, readJson, readVoid } from '@/core/http'
import { pathTo, type Path, type SafePath } from '@/core/path'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import type {
  NewAlternative,
  NewEntry,
  NewExerciseGroup,
  NewTrainingDay,
  ProgramSettings,
} from '@/domain/programRequests'

/**
 * `json` is optional because duplicating a day and promoting an alternative say everything in the
 * path.
 */
export const post = <Text extends string>(path: SafePath<Text>, json?: unknown) =>
  apiClient.post(path, { json })
export const put = (path: Path, json: unknown) => apiClient.put(path, { json })

type PlanRoot = 'programs' | 'templates' | 'my-training'

/**
 * `entry` and `group` build on `day`, so a change to the day's path moves everything below it.
 * With the root `programs`, the ids p1, d1 and e1 give programs/p1/days/d1/exercises/e1.
 */
export function planPaths(root: PlanRoot) {
  const day = (id: string, dayId: string) => pathTo`${root}/${id}/days/${dayId}`
  const entry = (id: string, dayId: string, entryId: string) =>
    pathTo`${day(id, dayId)}/exercises/${entryId}`
  const group = (id: string, dayId: string, groupId: string) =>
    pathTo`${day(id, dayId)}/groups/${groupId}`
  return { day, entry, group }
}

/** Programs need all of it. Templates accept the name alone, which keeps the schedule. */
export type DayChanges = Partial<NewTrainingDay>

/** Requests for both programs and templates. Their scopes say which of them exist. */
export function createPlanApi(root: PlanRoot) {
  const paths = planPaths(root)
  // Alternatives lie one level below their main exercise, so each call on one needs the ids of the
  // plan, day and entry as well as its own.
  const substitution = (id: string, dayId: string, entryId: string, substitutionId: string) =>
    pathTo`${paths.entry(id, dayId, entryId)}/substitutions/${substitutionId}`

  return {
    // The type accepts a partial day for every root, so the compiler won't notice a program's day
    // sent without its schedule. `sendsWholeDay` in the plan's scope tells callers when it has to
    // go along.
    updateTrainingDay: (id: string, dayId: string, day: DayChanges): Promise<void> =>
      readVoid(put(paths.day(id, dayId), day)),
    removeTrainingDay: (id: string, dayId: string): Promise<void> =>
      readGone(apiClient.delete(paths.day(id, dayId))),
    addExercise: (id: string, dayId: string, entry: NewEntry): Promise<void> =>
      readVoid(post(pathTo`${paths.day(id, dayId)}/exercises`, entry)),
    removeExercise: (id: string, dayId: string, entryId: string): Promise<void> =>
      readGone(apiClient.delete(paths.entry(id, dayId, entryId))),
    /** `orderedEntryIds` must contain all entries of the day. */
    reorderExercises: (id: string, dayId: string, orderedEntryIds: string[]): Promise<void> =>
      readVoid(put(pathTo`${paths.day(id, dayId)}/exercises/order`, { orderedEntryIds })),
    // Addresses the entry as a member of the group, whereas `removeExercise` addresses the same
    // entry id directly under the day.
    removeFromGroup: (id: string, dayId: string, groupId: string, entryId: string): Promise<void> =>
      readGone(apiClient.delete(pathTo`${paths.group(id, dayId, groupId)}/exercises/${entryId}`)),

    /** Resolves to the copy's id. */
    duplicateTrainingDay: (id: string, dayId: string): Promise<string> =>
      readJson(post(pathTo`${paths.day(id, dayId)}/duplicate`)),
    /** `orderedDayIds` must contain all days. */
    reorderTrainingDays: (id: string, orderedDayIds: string[]): Promise<void> =>
      readVoid(put(pathTo`${root}/${id}/days/order`, { orderedDayIds })),

    // The note is wrapped in an object, so that an absent note is sent as an explicit null field.
    updateExerciseNote: (
      id: string,
      dayId: string,
      entryId: string,
      note: { note: string | null },
    ): Promise<void> => readVoid(put(pathTo`${paths.entry(id, dayId, entryId)}/note`, note)),

    // The answer is typed `unknown`, so callers must check its shape before they read anything
    // from it.
    addExerciseSubstitution: (
      id: string,
      dayId: string,
      entryId: string,
      alternative: NewAlternative,
    ): Promise<unknown> =>
      readJson(post(pathTo`${paths.entry(id, dayId, entryId)}/substitutions`, alternative)),

    // Takes the same complete payload as a main exercise: every target is present, with null for
    // one that isn't prescribed.
    updateExerciseSubstitutionPrescription: (
      id: string,
      dayId: string,
      entryId: string,
      substitutionId: string,
      prescription: PrescriptionSavePayload,
    ): Promise<void> =>
      readVoid(
        put(pathTo`${substitution(id, dayId, entryId, substitutionId)}/prescription`, prescription),
      ),

    removeExerciseSubstitution: (
      id: string,
      dayId: string,
      entryId: string,
      substitutionId: string,
    ): Promise<void> =>
      readGone(apiClient.delete(substitution(id, dayId, entryId, substitutionId))),

    /** Swaps the alternative with the main exercise. */
    promoteExerciseSubstitution: (
      id: string,
      dayId: string,
      entryId: string,
      substitutionId: string,
    ): Promise<void> =>
      readVoid(post(pathTo`${substitution(id, dayId, entryId, substitutionId)}/promote`)),
  }
}

/** Requests for clients' programs and the trainer's own. */
export function createProgramApi(root: 'programs' | 'my-training') {
  // Built again here because `createPlanApi` doesn't return its paths.
  const paths = planPaths(root)

  return {
    ...createPlanApi(root),

    edit: (id: string, settings: ProgramSettings): Promise<void> =>
      readVoid(put(pathTo`${root}/${id}`, settings)),
    deleteProgram: (id: string): Promise<void> => readGone(apiClient.delete(pathTo`${root}/${id}`)),

    // The main exercise's counterpart of `updateExerciseSubstitutionPrescription`, addressed by
    // the entry alone.
    updateExercisePrescription: (
      id: string,
      dayId: string,
      entryId: string,
      prescription: PrescriptionSavePayload,
    ): Promise<void> =>
      readVoid(put(pathTo`${paths.entry(id, dayId, entryId)}/prescription`, prescription)),

    createGroup: (id: string, dayId: string, group: NewExerciseGroup): Promise<unknown> =>
      readJson(post(pathTo`${paths.day(id, dayId)}/groups`, group)),
    // Deletes the group's own path, while `removeFromGroup` takes a single entry out of it.
    dissolveGroup: (id: string, dayId: string, groupId: string): Promise<void> =>
      readGone(apiClient.delete(paths.group(id, dayId, groupId))),
  }
}
