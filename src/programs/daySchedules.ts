import { deviceParts, sweepParts, toDraftPrefix, type DraftPart } from '@/core/drafts'
import type { ProgramPlan } from '@/domain/program'
import { clampTimesPerWeek } from '@/domain/schedule'
import { useAuthStore } from '@/identity/authStore'

import { useUpdateTrainingDay } from './dayMutations'
import type { PlanScope } from './plans'

const KIND = 'palvano:day-schedules:v1:'
const HALVES = ['dayOfWeek', 'timesPerWeek'] as const

type Plan = Pick<ProgramPlan, 'id' | 'trainingDays'>

/**
 * The service stores either a day's weekday or its sessions a week, by the plan's schedule mode. The other
 * value is remembered on the device, so that switching the mode back restores it.
 */
export function useDaySchedules(plans: PlanScope) {
  const auth = useAuthStore()
  const { mutateAsync: updateDay } = useUpdateTrainingDay(plans, plans.rescheduling.failure)

  /** Days whose remembered sessions a week aren't stored by the service yet. */
  const unrestored = new Set<string>()

  function toKey(planId: string): string | null {
    const scope = auth.durableAuthorizationScopeId
    return scope && toDraftPrefix(KIND, scope) + planId
  }

  /** Adds the remembered values to the plan's days. */
  function recall<Known extends Plan>(plan: Known): Known {
    const key = toKey(plan.id)
    const parts = new Map(key ? deviceParts.read(key) : [])
    const find = (dayId: string, half: string): number | null => {
      const part = parts.get(`${dayId} ${half}`)
      return typeof part === 'number' ? part : null
    }
    const trainingDays = plan.trainingDays.map((day) => ({
      ...day,
      dayOfWeek: day.dayOfWeek ?? find(day.id, 'dayOfWeek'),
      timesPerWeek: day.timesPerWeek ?? find(day.id, 'timesPerWeek'),
    }))
    return { ...plan, trainingDays }
  }

  return {
    recall,

    /** Call this before the schedule mode changes. */
    remember({ id, trainingDays }: Plan): void {
      const key = toKey(id)
      if (!key || !auth.durableAuthorizationScopeId) return
      sweepParts(KIND, auth.durableAuthorizationScopeId)
      const parts = trainingDays.flatMap((day) =>
        HALVES.map((half): [string, DraftPart | null] => [
          `${day.id} ${half}`,
          half === 'timesPerWeek' && unrestored.has(day.id) ? null : day[half],
        ]),
      )
      deviceParts.write(
        key,
        new Map(parts.flatMap(([name, part]) => (part === null ? [] : [[name, part]]))),
      )
    },

    /**
     * Call this after a change to sessions a week: the service has set 1 for each day, and this restores the
     * remembered numbers, unless the mode is changed back meanwhile.
     */
    async restoreTimes(plan: Plan, isByFrequency: () => boolean): Promise<void> {
      const days = recall(plan).trainingDays.filter(
        ({ timesPerWeek }) => clampTimesPerWeek(timesPerWeek) !== 1,
      )
      for (const { id } of days) unrestored.add(id)
      for (const { id: dayId, timesPerWeek } of days) {
        const data = { dayOfWeek: null, timesPerWeek }
        if (isByFrequency()) {
          // eslint-disable-next-line no-await-in-loop -- each is a change to the same plan
          await updateDay({ programId: plan.id, dayId, data }).catch(() => undefined) // the mutation has shown the error
        }
        unrestored.delete(dayId)
      }
    },
  }
}
