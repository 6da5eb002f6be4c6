import { keepPreviousData, useMutation, useQuery, useQueryClient } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { useToday, type LocalDate } from '@/core/dates'
import { showApiErrorToast } from '@/core/errorToast'
import { apiClient, readJson, readJsonOrNull, toSearchParams } from '@/core/http'
import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { DailyStepsEntry, DailyTarget } from '@/domain/progress'

const { my } = queryKeys
const ALL_DAILY_STEPS = [...my.all(), 'daily-steps']

export interface NewDailySteps {
  stepsCount: number
  recordedDate: LocalDate
}

export const dailyTargetApi = {
  /** Null while the trainer has set no target. */
  getMyDailyTarget: (): Promise<DailyTarget | null> =>
    readJsonOrNull(apiClient.get('my/daily-target')),

  recordMySteps: (steps: NewDailySteps): Promise<DailyStepsEntry> =>
    readJson(apiClient.post('my/daily-steps', { json: steps })),

  getMyStepsHistory: (from?: LocalDate, to?: LocalDate): Promise<DailyStepsEntry[]> =>
    readJson(apiClient.get('my/daily-steps', { searchParams: toSearchParams({ from, to }) })),
}

export const useMyDailyTarget = () =>
  useQuery({ queryKey: my.dailyTarget(), queryFn: dailyTargetApi.getMyDailyTarget })

export const useMyDailySteps = (from: MaybeRefOrGetter<string>, to: MaybeRefOrGetter<string>) =>
  useQuery(() => {
    const range = [toValue(from), toValue(to)] as const
    return {
      queryKey: my.dailySteps(...range),
      queryFn: () => dailyTargetApi.getMyStepsHistory(...range),
      placeholderData: keepPreviousData,
    }
  })

export function useRecordMySteps() {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: dailyTargetApi.recordMySteps,
    onSuccess: () => invalidate(queryClient, [ALL_DAILY_STEPS, my.dashboard()]),
    onError: (error) => showApiErrorToast(error, 'Не удалось записать шаги'),
  })
}

export function useStepsOfToday() {
  const { today } = useToday()
  const { data: target, isLoading: isTargetLoading } = useMyDailyTarget()
  const { data: entries, isPlaceholderData, isLoading } = useMyDailySteps(today, today)
  return {
    today,
    target,
    // After midnight yesterday's steps are still at hand for a moment.
    entry: computed(() => (isPlaceholderData.value ? undefined : entries.value?.[0])),
    isLoading: computed(() => isTargetLoading.value || isLoading.value),
  }
}
