import type { QueryKey } from '@tanstack/vue-query'

import { pathTo, type Path } from '@/core/path'
import { queryKeys } from '@/core/queryKeys'

/** The differences between a client's plan and the trainer's own. */
export interface PlanScope {
  paths: { plan: Path; newPlan: Path }
  /** Sent with a new plan that a trainer makes for a client. */
  eater: { clientId?: string }
  planKey: QueryKey
  /** Queries whose answers depend on the targets. */
  diaryViews: readonly QueryKey[]
  /** The trainer's own cached days, which get new targets at once. */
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

/** The trainer's own plan. */
export const ownPlan: PlanScope = {
  paths: { plan: pathTo`my-training/nutrition`, newPlan: pathTo`my-training/nutrition` },
  eater: {},
  planKey: selfTraining.nutrition(),
  diaryViews: [food.self.all()],
  ownDays: [...food.self.all(), 'day'],
}
