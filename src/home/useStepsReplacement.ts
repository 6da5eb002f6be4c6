import { useQueryClient } from '@tanstack/vue-query'

import { useConnectivity } from '@/core/connectivity'
import { formatNumber } from '@/core/format'
import { readForPress } from '@/core/readForPress'
import type { DailyStepsEntry } from '@/domain/progress'
import { useConfirmDialog } from '@/ui/confirm'

import { toStepsQuery, type NewDailySteps } from './dailyTarget'

/**
 * Returns a function that asks before steps replace a larger number that isn't on the screen: it couldn't be
 * read, or another device has recorded it meanwhile.
 */
export function useStepsReplacement() {
  const queryClient = useQueryClient()
  const { confirm } = useConfirmDialog()
  const { status } = useConnectivity()

  return async (
    { stepsCount, recordedDate }: NewDailySteps,
    shown: number | undefined,
  ): Promise<boolean> => {
    if (status.value === 'offline') return true // nothing can be replaced: the write fails, and says so
    const query = toStepsQuery(recordedDate)
    const stored = await readForPress(queryClient, query).catch(() =>
      queryClient.getQueryData<DailyStepsEntry[]>(query.queryKey),
    )
    const former = stored?.[0]?.stepsCount ?? 0
    if (stored && (former <= stepsCount || former === shown)) return true
    return confirm({
      title: 'Заменить записанные шаги?',
      description: stored
        ? `За этот день уже записано ${formatNumber(former)}, вы вводите ${formatNumber(stepsCount)}.`
        : 'Не удалось узнать, сколько уже записано за этот день. Новое число заменит прежнее.',
      confirmText: 'Заменить',
    })
  }
}
