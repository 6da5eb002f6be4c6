/*
 * Sends the dashboard's requests through the shared client and types their answers; the two
 * readings can be aborted by a signal, the update can't.
 */
import { apiClient, readJson, readList, readVoid, toSearchParams } from '@/core/http'
import { pathTo } from '@/core/path'
import type { RedFlagEpisode, RedFlagEpisodeFilters, RedFlagEpisodeUpdate } from '@/domain/redFlag'
import type { TrainerDashboard } from '@/domain/trainerDashboard'

export const dashboardApi = {
  getDashboard: (signal?: AbortSignal): Promise<TrainerDashboard> =>
    readJson(apiClient.get('dashboard', { signal })),

  /** For all statuses send "all"; for all types leave the parameter out. */
  getRedFlagEpisodes(
    { status, clientId, flagType }: RedFlagEpisodeFilters,
    signal?: AbortSignal,
  ): Promise<RedFlagEpisode[]> {
    const searchParams = toSearchParams({
      status,
      clientId,
      flagType: flagType === 'all' ? null : flagType,
    })
    return readList(apiClient.get('dashboard/red-flag-episodes', { searchParams, signal }))
  },

  // Resolves without the changed episode, so a caller has to work out the new state itself or read
  // again.
  updateRedFlagEpisode: (episodeId: string, update: RedFlagEpisodeUpdate): Promise<void> =>
    readVoid(apiClient.patch(pathTo`dashboard/red-flag-episodes/${episodeId}`, { json: update })),
}
