/*
 * Reads one client's food diary from the server: adherence over a number of days, a summary and
 * the history of targets. The client's id is part of each path, while the range of days travels in
 * the search parameters.
 */
import type { LocalDate } from '@/core/dates'
import { apiClient, readJson, readList } from '@/core/http'
import { pathTo } from '@/core/path'
import type { DiarySummary, TargetHistoryEntry, WeekAdherence } from '@/domain/foodAdherence'

export const adherenceApi = {
  getClientWeekAdherence: (
    clientId: string,
    startDate: LocalDate,
    days: number,
  ): Promise<WeekAdherence> =>
    readJson(
      apiClient.get(pathTo`food-diary/clients/${clientId}/week-adherence`, {
        searchParams: { days, startDate },
      }),
    ),

  getClientDiarySummary: (clientId: string): Promise<DiarySummary> =>
    readJson(apiClient.get(pathTo`food-diary/clients/${clientId}/summary`)),

  getClientTargetHistory: (clientId: string): Promise<TargetHistoryEntry[]> =>
    readList(apiClient.get(pathTo`food-diary/clients/${clientId}/target-history`)),
}
