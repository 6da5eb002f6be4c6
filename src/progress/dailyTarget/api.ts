/*
 * Reads, sets and deletes a client's step target and reads the recorded steps. The three target
 * calls share one path and differ in the HTTP method and in the reader that handles the answer;
 * only reading the target may yield null.
 */
import { apiClient, readGone, readJsonOrNull, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { DailyStepsEntry, DailyTarget } from '@/domain/progress'

/** A client's step target and steps, for their trainer. */
export const dailyTargetApi = {
  /** Null if no target is set. */
  getDailyTarget: (clientId: string): Promise<DailyTarget | null> =>
    readJsonOrNull(apiClient.get(pathTo`clients/${clientId}/daily-target`)),

  assignDailyTarget: (clientId: string, target: DailyTarget): Promise<void> =>
    readVoid(apiClient.put(pathTo`clients/${clientId}/daily-target`, { json: target })),

  removeDailyTarget: (clientId: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`clients/${clientId}/daily-target`)),

  getDailyStepsHistory: (clientId: string): Promise<DailyStepsEntry[]> =>
    readList(apiClient.get(pathTo`clients/${clientId}/daily-steps`)),
}
