import { apiClient, readJson, readVoid } from '@/core/http'
import { pathTo, type Path, type SafePath } from '@/core/path'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { NewAlternative, NewEntry, NewTrainingDay } from '@/domain/programRequests'

export const post = <Text extends string>(path: SafePath<Text>, json?: unknown) =>
  apiClient.post(path, { json })
export const put = (path: Path, json: unknown) => apiClient.put(path, { json })

export function planPaths(root: 'programs' | 'templates') {
  const day = (id: string, dayId: string) => pathTo`${root}/${id}/days/${dayId}`
  const entry = (id: string, dayId: string, entryId: string) =>
    pathTo`${day(id, dayId)}/exercises/${entryId}`
  const group = (id: string, dayId: string, groupId: string) =>
    pathTo`${day(id, dayId)}/groups/${groupId}`
  return { day, entry, group }
}

/** Templates take the name alone, which leaves the schedule as it is. */
export type DayChanges = Pick<NewTrainingDay, 'name'> & Partial<NewTrainingDay>

/** What is asked of programs and templates alike. */
export function createPlanApi(root: 'programs' | 'templates') {
  const paths = planPaths(root)
  const substitution = (id: string, dayId: string, entryId: string, substitutionId: string) =>
    pathTo`${paths.entry(id, dayId, entryId)}/substitutions/${substitutionId}`

  return {
    updateTrainingDay: (id: string, dayId: string, day: DayChanges): Promise<void> =>
      readVoid(put(paths.day(id, dayId), day)),
    removeTrainingDay: (id: string, dayId: string): Promise<void> =>
      readVoid(apiClient.delete(paths.day(id, dayId))),
    /** Takes every day's id. */
    reorderTrainingDays: (id: string, orderedDayIds: string[]): Promise<void> =>
      readVoid(put(pathTo`${root}/${id}/days/order`, { orderedDayIds })),

    addExercise: (id: string, dayId: string, entry: NewEntry): Promise<void> =>
      readVoid(post(pathTo`${paths.day(id, dayId)}/exercises`, entry)),
    removeExercise: (id: string, dayId: string, entryId: string): Promise<void> =>
      readVoid(apiClient.delete(paths.entry(id, dayId, entryId))),
    /** Takes the ids of all entries of the day. */
    reorderExercises: (id: string, dayId: string, orderedEntryIds: string[]): Promise<void> =>
      readVoid(put(pathTo`${paths.day(id, dayId)}/exercises/order`, { orderedEntryIds })),
    removeFromGroup: (id: string, dayId: string, groupId: string, entryId: string): Promise<void> =>
      readVoid(apiClient.delete(pathTo`${paths.group(id, dayId, groupId)}/exercises/${entryId}`)),

    updateExerciseNote: (
      id: string,
      dayId: string,
      entryId: string,
      note: { note: string | null },
    ): Promise<void> => readVoid(put(pathTo`${paths.entry(id, dayId, entryId)}/note`, note)),

    addExerciseSubstitution: (
      id: string,
      dayId: string,
      entryId: string,
      alternative: NewAlternative,
    ): Promise<unknown> =>
      readJson(post(pathTo`${paths.entry(id, dayId, entryId)}/substitutions`, alternative)),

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
      readVoid(apiClient.delete(substitution(id, dayId, entryId, substitutionId))),

    /** The alternative becomes the main exercise. */
    promoteExerciseSubstitution: (
      id: string,
      dayId: string,
      entryId: string,
      substitutionId: string,
    ): Promise<void> =>
      readVoid(post(pathTo`${substitution(id, dayId, entryId, substitutionId)}/promote`)),
  }
}
