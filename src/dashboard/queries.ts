import { keepPreviousData, onlineManager, useQuery, useQueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import { sendSurely } from '@/core/lostAnswers'
import { refreshEvery, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { RedFlagEpisode, RedFlagEpisodeFilters, RedFlagEpisodeUpdate } from '@/domain/redFlag'

import { dashboardApi } from './api'

const MINUTE = 60_000

/** What waits for the trainer today. */
export function useTrainerDashboard() {
  const { queryScope } = useToday()
  return useQuery(() => ({
    queryKey: queryKeys.dashboard.summary(queryScope.value),
    queryFn: ({ signal }) => dashboardApi.getDashboard(signal),
    placeholderData: keepPreviousData, // midnight takes nothing away from whoever is at work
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
      // Without a connection the answer to other filters would pass for one to these.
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

/** Ends once the screens show the signal as it is now. */
export function useUpdateRedFlagEpisode() {
  const queryClient = useQueryClient()
  return useWrite(
    async ({ episodeId, payload }: Triage) => {
      await sendSurely(
        () => dashboardApi.updateRedFlagEpisode(episodeId, payload),
        () => dashboardApi.getRedFlagEpisodes({ status: 'all' }),
        (episodes) =>
          episodes.some((episode) => episode.episodeId === episodeId && holds(episode, payload)),
      )
      await queryClient.invalidateQueries({ queryKey: queryKeys.dashboard.all() })
    },
    undefined,
    'Не удалось обновить сигнал',
  )
}
