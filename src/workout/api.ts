import { apiClient, readJson, readJsonOrNull, readVoid } from '@/core/http'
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

/** An exercise of a program, where it stands there. */
export interface EntryPlace {
  programId: string
  dayId: string
  entryId: string
}

/** What a client reads of their own programs. */
export const myProgramsApi = {
  getPrograms: (): Promise<MyProgram[]> => readJson(apiClient.get('my/program')),

  /** Null for a program that is gone. */
  getProgram: (programId: string): Promise<AssignedProgram | null> =>
    readJsonOrNull(apiClient.get(pathTo`my/program/${programId}`)),

  getDaysStatus: (programId: string): Promise<ProgramDayStatus[]> =>
    readJson(
      apiClient.get('my/workout-results/program-days-status', { searchParams: { programId } }),
    ),

  /** What may be done instead of a prescribed exercise. */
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
    readJson(apiClient.get('my/workout-results/feedback', { searchParams: { limit, offset } })),
}

/** What a trainer reads of a client's workouts, and says to them. */
export const clientWorkoutsApi = {
  getSummary: (clientId: string, signal?: AbortSignal): Promise<ClientWorkoutSummary> =>
    readJson(apiClient.get(pathTo`workout-results/client-summary/${clientId}`, { signal })),

  /** Media by their storage keys; without any, those of an earlier answer stay. */
  answerResult: (resultId: string, json: WorkoutFeedback): Promise<void> =>
    readVoid(apiClient.put(pathTo`workout-results/${resultId}/feedback`, { json })),
}

export interface PreviousResultSearch {
  programId: string
  exerciseEntryId: string
  /** The exercise that will be done: an alternative has results of its own. */
  effectiveExerciseId: string
  beforeDate: string
}

/** The results of workouts, for whoever records them. */
export const workoutsApi = (scope: WorkoutScope) => {
  const { results, dayResults, history, programs } = scope.paths
  return {
    /** None for a day that is gone. */
    getDayResults: async (programId: string, dayId: string): Promise<WorkoutResult[]> =>
      (await readJsonOrNull(apiClient.get(dayResults(programId, dayId)))) ?? [],

    /** The latest first. */
    getDayDates: (programId: string, trainingDayId: string): Promise<string[]> =>
      readJson(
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

    /** Answers the new result's id. */
    record: (path: Path, json: object): Promise<string | undefined> =>
      readJson(apiClient.post(path, { json })),

    removeVideo: (resultId: string, attachmentId: string): Promise<void> =>
      readVoid(apiClient.delete(pathTo`${results}/${resultId}/attachments/${attachmentId}`)),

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
