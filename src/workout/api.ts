import { apiClient, readJson } from '@/core/http'
import type { AssignedProgram, ProgramStatus } from '@/domain/program'
import type { ClientWorkoutSummary, ProgramDayStatus } from '@/domain/workout'

export interface MyProgram {
  id: string
  name: string
  status: ProgramStatus
  createdOnUtc: string
}

/** What a client reads of their own programs. */
export const myProgramsApi = {
  getPrograms: (): Promise<MyProgram[]> => readJson(apiClient.get('my/program')),

  getProgram: (programId: string): Promise<AssignedProgram> =>
    readJson(apiClient.get(`my/program/${programId}`)),

  getDaysStatus: (programId: string): Promise<ProgramDayStatus[]> =>
    readJson(
      apiClient.get('my/workout-results/program-days-status', { searchParams: { programId } }),
    ),
}

/** What a trainer reads of a client's workouts. */
export const clientWorkoutsApi = {
  getSummary: (clientId: string, signal?: AbortSignal): Promise<ClientWorkoutSummary> =>
    readJson(apiClient.get(`workout-results/client-summary/${clientId}`, { signal })),
}
