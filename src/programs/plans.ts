import { queryKeys } from '@/core/queryKeys'

import { programsApi } from './api'
import { templatesApi } from './templatesApi'

const { programs, workoutLaunch } = queryKeys

/**
 * Clients' programs and the trainer's templates hold the same kind of days. Templates are blueprints:
 * weight, effort and heart rate come with the client.
 */
export const PLANS = {
  program: {
    api: programsApi,
    toKey: programs.assignedDetail,
    /** Other answers that tell of its days. */
    others: [workoutLaunch.data()],
  },
  blueprint: {
    api: templatesApi,
    toKey: programs.templateDetail,
    others: [programs.list({}).slice(0, -1)], // with whatever filters
  },
}

export type PlanMode = keyof typeof PLANS
