import { useQueryClient } from '@tanstack/vue-query'

import { useToday } from '@/core/dates'
import { registerIdentityBoundStore } from '@/core/identityChange'
import { queryKeys } from '@/core/queryKeys'
import type { DashboardSummary } from '@/domain/clientHome'

/** Today's weight from a check-in, as long as the service may not have copied it to the home page. */
let sentWeight: number | undefined
let timer: ReturnType<typeof setTimeout> | undefined

function forget(): void {
  clearTimeout(timer)
  sentWeight = undefined
}
registerIdentityBoundStore('sent weight', forget)

function replaceWeight(summary: DashboardSummary, weight: number): DashboardSummary {
  const unknownTrend = { trend: null, weeklyChange: null }
  const currentWeight = { ...unknownTrend, ...summary.currentWeight, currentWeight: weight }
  return { ...summary, currentWeight }
}

/** Lays the sent weight over an answer for the home page. */
export const withSentWeight = (summary: DashboardSummary): DashboardSummary =>
  sentWeight === undefined ? summary : replaceWeight(summary, sentWeight)

/** Shows today's weight on the home page at once: on a slow connection the old one would stay. */
export function useShowWeight() {
  const queryClient = useQueryClient()
  const { queryScope } = useToday()

  /** `delay` is how many milliseconds the service's answers may still lack the weight. */
  return (weight: number, delay = 0): void => {
    if (delay > 0) {
      forget()
      timer = setTimeout(forget, delay)
    }
    if (delay > 0 || sentWeight !== undefined) sentWeight = weight
    queryClient.setQueryData<DashboardSummary>(
      queryKeys.my.dashboard(queryScope.value),
      (summary) => summary && replaceWeight(summary, weight),
    )
  }
}
