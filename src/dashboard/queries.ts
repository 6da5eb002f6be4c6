import { keepPreviousData, onlineManager, useQuery, useQueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import { changeAnswers, refreshEvery, useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type {
  RedFlag,
  RedFlagEpisode,
  RedFlagEpisodeFilters,
  RedFlagEpisodeUpdate,
} from '@/domain/redFlag'
import { changeSignals, type TrainerDashboard } from '@/domain/trainerDashboard'

import { dashboardApi } from './api'

const MINUTE = 60_000
/** The common prefix of the lists with all filters. */
const ALL_EPISODES = queryKeys.dashboard.redFlagEpisodes({}).slice(0, -1)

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

/** The signal as it is after the trainer's decision. */
const triaged =
  ({ episodeId, payload }: Triage) =>
  <Flag extends RedFlag>(flag: Flag): Flag => {
    if (flag.episodeId !== episodeId) return flag
    const { status: triageStatus, note, snoozedUntilDate = null } = payload
    return { ...flag, triageStatus, note, snoozedUntilDate }
  }

export function useUpdateRedFlagEpisode() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ episodeId, payload }: Triage) =>
      dashboardApi.updateRedFlagEpisode(episodeId, payload),
    async wasDone({ episodeId, payload }) {
      const episodes = await dashboardApi.getRedFlagEpisodes({ status: 'all' })
      return episodes.some((episode) => episode.episodeId === episodeId && holds(episode, payload))
    },
    // The new state has to hold on all pages even before, or without, the next reading.
    async whenDone(triage) {
      const change = triaged(triage)
      await Promise.all([
        changeAnswers<RedFlagEpisode[]>(queryClient, ALL_EPISODES, (episodes) =>
          episodes.map(change),
        ),
        changeAnswers<TrainerDashboard>(queryClient, queryKeys.dashboard.summary(), (dashboard) =>
          changeSignals(dashboard, change),
        ),
      ])
    },
    listStale: () => [queryKeys.dashboard.all()],
    failure: 'Не удалось обновить сигнал',
  })
}
