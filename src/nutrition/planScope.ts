import type { QueryKey } from '@tanstack/vue-query'

import { pathTo, type Path } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'

/** All that differs between those who eat by a plan; what can be changed in it is the same. */
export interface PlanScope {
  paths: { plan: Path; newPlan: Path }
  /** For whom somebody else makes a new one. */
  eater: { clientId?: string }
  planKey: QueryKey
  /** Everything in food diaries that is compared with the targets. */
  diaryViews: readonly QueryKey[]
  /** One's own days, which are measured anew at once. */
  ownDays?: QueryKey
}

const { food, nutrition, selfTraining } = queryKeys

export const clientPlan = (clientId: string): PlanScope => ({
  paths: { plan: pathTo`nutrition-plans/${clientId}`, newPlan: pathTo`nutrition-plans` },
  eater: { clientId },
  planKey: nutrition.plan(clientId),
  diaryViews: [
    food.trainer.targetHistory(clientId),
    food.trainer.summary(clientId),
    ['food-diary', 'week-adherence', clientId],
    ['food-diary', 'trainer', 'day', clientId],
    food.diary.all(),
  ],
})

/** Of trainers, for themselves. */
export const ownPlan: PlanScope = {
  paths: { plan: pathTo`my-training/nutrition`, newPlan: pathTo`my-training/nutrition` },
  eater: {},
  planKey: selfTraining.nutrition(),
  diaryViews: [food.self.all()],
  ownDays: [...food.self.all(), 'day'],
}
