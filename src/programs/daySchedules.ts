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
 * The service keeps a day's weekday or how often it is trained, whichever its plan goes by. The other
 * one stays on the device, for whoever only wanted to have a look.
 */
export function useDaySchedules(plans: PlanScope) {
  const auth = useAuthStore()
  const { mutateAsync: updateDay } = useUpdateTrainingDay(plans, plans.rescheduling.failure)

  function toKey(planId: string): string | null {
    const scope = auth.durableAuthorizationScopeId
    return scope && toDraftPrefix(KIND, scope) + planId
  }

  /** The plan with both for each day, as far as they are known. */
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

    /** To be called before the plan goes by the other one. */
    remember({ id, trainingDays }: Plan): void {
      const key = toKey(id)
      if (!key || !auth.durableAuthorizationScopeId) return
      sweepParts(KIND, auth.durableAuthorizationScopeId)
      const parts = trainingDays.flatMap((day) =>
        HALVES.map((half): [string, DraftPart | null] => [`${day.id} ${half}`, day[half]]),
      )
      deviceParts.write(
        key,
        new Map(parts.flatMap(([name, part]) => (part === null ? [] : [[name, part]]))),
      )
    },

    /** Once the plan goes by times a week, of which the service has made one for each day. */
    async restoreTimes(plan: Plan): Promise<void> {
      for (const { id: dayId, name, timesPerWeek } of recall(plan).trainingDays) {
        if (clampTimesPerWeek(timesPerWeek) === 1) continue
        const data = { name, dayOfWeek: null, timesPerWeek }
        // eslint-disable-next-line no-await-in-loop -- each is a change to the same plan
        await updateDay({ programId: plan.id, dayId, data }).catch(() => undefined) // it has told why
      }
    },
  }
}
