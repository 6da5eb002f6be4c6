import { keepPreviousData, onlineManager, useQuery, useQueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import { refreshEvery, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { RedFlagEpisode, RedFlagEpisodeFilters, RedFlagEpisodeUpdate } from '@/domain/redFlag'

import { dashboardApi } from './api'

const MINUTE = 60_000

/** The summary of today's work, reloaded every minute. */
export function useTrainerDashboard() {
  const { queryScope } = useToday()
  return useQuery(() => ({
    queryKey: queryKeys.dashboard.summary(queryScope.value),
    queryFn: ({ signal }) => dashboardApi.getDashboard(signal),
    placeholderData: keepPreviousData, // the key changes at midnight; keep yesterday's data until then
    refetchInterval: refreshEvery(MINUTE),
  }))
}

export function useRedFlagEpisodes(filters: MaybeRefOrGetter<RedFlagEpisodeFilters> = {}) {
  const { queryScope } = useToday()
  return useQuery(() => {
    const current = { ...toValue(filters) }
    return {
      queryKey: queryKeys.dashboard.redFlagEpisodes(current, queryScope.value),
      queryFn: ({ signal }) => dashboardApi.getRedFlagEpisodes(current, signal),
      // Not offline: the previous filters' result would stay and look like that of the new ones.
      placeholderData: onlineManager.isOnline() ? keepPreviousData : undefined,
      refetchInterval: refreshEvery(MINUTE),
    }
  })
}

interface Triage {
  episodeId: string
  payload: RedFlagEpisodeUpdate
}

const holds = (
  episode: RedFlagEpisode,
  { status, note, snoozedUntilDate }: RedFlagEpisodeUpdate,
): boolean =>
  episode.triageStatus === status &&
  (episode.note ?? null) === note &&
  (!snoozedUntilDate || episode.snoozedUntilDate === snoozedUntilDate)

/** Resolves after the signals have been reloaded. */
export function useUpdateRedFlagEpisode() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ episodeId, payload }: Triage) =>
      dashboardApi.updateRedFlagEpisode(episodeId, payload),
    async wasDone({ episodeId, payload }) {
      const episodes = await dashboardApi.getRedFlagEpisodes({ status: 'all' })
      return episodes.some((episode) => episode.episodeId === episodeId && holds(episode, payload))
    },
    whenDone: () => queryClient.invalidateQueries({ queryKey: queryKeys.dashboard.all() }),
    failure: 'Не удалось обновить сигнал',
  })
}
