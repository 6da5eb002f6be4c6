import { apiClient, readGone, readJson, readJsonOrNull, readList, readVoid } from '@/core/http'
import { pathTo, type Path } from '@/core/path'
import type { AssignedProgram, ProgramStatus, WorkoutDeload } from '@/domain/program'
import type {
  ClientWorkoutSummary,
  ProgramDayStatus,
  SubstitutionCandidatePage,
  WorkoutDaySummary,
  WorkoutFeedback,
  WorkoutFeedbackItem,
  WorkoutResult,
} from '@/domain/workout'
import { buildExerciseSearchParams, type ExerciseSearchParams } from '@/exercises/search'

import type { WorkoutScope } from './scope'

export interface MyProgram {
  id: string
  name: string
  status: ProgramStatus
  createdOnUtc: string
}

/** Identifies an exercise entry within a program. */
export interface EntryPlace {
  programId: string
  dayId: string
  entryId: string
}

/** A client's own programs. */
export const myProgramsApi = {
  getPrograms: (): Promise<MyProgram[]> => readList(apiClient.get('my/program')),

  /** Null when the program no longer exists. */
  getProgram: (programId: string): Promise<AssignedProgram | null> =>
    readJsonOrNull(apiClient.get(pathTo`my/program/${programId}`)),

  getDaysStatus: (programId: string): Promise<ProgramDayStatus[]> =>
    readList(
      apiClient.get('my/workout-results/program-days-status', { searchParams: { programId } }),
    ),

  /** The exercises that the client may choose in place of the prescribed one. */
  getSubstitutionCandidates: (
    { programId, dayId, entryId }: EntryPlace,
    search: ExerciseSearchParams,
  ): Promise<SubstitutionCandidatePage> =>
    readJson(
      apiClient.get(
        pathTo`my/program/${programId}/days/${dayId}/exercises/${entryId}/substitution-candidates`,
        { searchParams: buildExerciseSearchParams(search) },
      ),
    ),

  getFeedback: (limit: number, offset: number): Promise<WorkoutFeedbackItem[]> =>
    readList(apiClient.get('my/workout-results/feedback', { searchParams: { limit, offset } })),
}

/** A trainer's view of clients' results, and the feedback on them. */
export const clientWorkoutsApi = {
  getSummary: (clientId: string, signal?: AbortSignal): Promise<ClientWorkoutSummary> =>
    readJson(apiClient.get(pathTo`workout-results/client-summary/${clientId}`, { signal })),

  /** `mediaUrls` holds storage keys here. Without it, the media of an earlier feedback stay. */
  answerResult: (resultId: string, json: WorkoutFeedback): Promise<void> =>
    readVoid(apiClient.put(pathTo`workout-results/${resultId}/feedback`, { json })),
}

export interface PreviousResultSearch {
  programId: string
  exerciseEntryId: string
  /** The exercise to be done: a replacement has previous results of its own. */
  effectiveExerciseId: string
  beforeDate: string
}

/** Reads and writes workout results. Clients and trainers use different paths, given by the scope. */
export const workoutsApi = (scope: WorkoutScope) => {
  const { results, dayResults, history, programs } = scope.paths
  return {
    /** Empty when the training day no longer exists. */
    getDayResults: async (programId: string, dayId: string): Promise<WorkoutResult[]> =>
      (await readJsonOrNull(apiClient.get(dayResults(programId, dayId)))) ?? [],

    /** Sorted from the latest date. */
    getDayDates: (programId: string, trainingDayId: string): Promise<string[]> =>
      readList(
        apiClient.get(pathTo`${history}/day-dates`, { searchParams: { programId, trainingDayId } }),
      ),

    getDaySummary: (
      programId: string,
      trainingDayId: string,
      date: string,
    ): Promise<WorkoutDaySummary | null> =>
      readJsonOrNull(
        apiClient.get(pathTo`${history}/day-summary`, {
          searchParams: { programId, trainingDayId, date },
        }),
      ),

    getPrevious: (search: PreviousResultSearch): Promise<WorkoutResult | null> =>
      readJsonOrNull(apiClient.get(pathTo`${results}/previous`, { searchParams: { ...search } })),

    /** Resolves to the id of the new result. */
    record: (path: Path, json: object): Promise<string | undefined> =>
      readJson(apiClient.post(path, { json })),

    removeVideo: (resultId: string, attachmentId: string): Promise<void> =>
      readGone(apiClient.delete(pathTo`${results}/${resultId}/attachments/${attachmentId}`)),

    getDeloads: async (programId: string): Promise<readonly WorkoutDeload[]> =>
      (await readJson<AssignedProgram>(apiClient.get(pathTo`${programs}/${programId}`)))
        .workoutDeloads ?? [],

    startDeload: (programId: string, deload: WorkoutDeload): Promise<void> =>
      readVoid(apiClient.post(pathTo`${programs}/${programId}/deload`, { json: deload })),

    endDeload: (
      programId: string,
      { trainingDayId, recordedDate }: Pick<WorkoutDeload, 'trainingDayId' | 'recordedDate'>,
    ): Promise<void> =>
      readVoid(
        apiClient.post(pathTo`${programs}/${programId}/deload/complete`, {
          searchParams: { trainingDayId, recordedDate },
        }),
      ),
  }
}
