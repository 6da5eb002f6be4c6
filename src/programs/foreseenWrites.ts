import { shallowReactive } from 'vue'

import type { PlanChange } from '@/domain/planChanges'
import type { ProgramPlan } from '@/domain/program'
import {
  changeLaunchedProgram,
  type LaunchedProgram,
  type WorkoutLaunch,
} from '@/domain/workoutLaunch'

/**
 * Changes that the service has not answered yet, in the order in which they were begun. They are laid
 * over its answers and never written into them: what it refuses leaves nothing behind, neither on the
 * device nor in what others have changed meanwhile.
 */
const foreseen = shallowReactive(new Set<{ programId: string; change: PlanChange }>())

export async function showWhile<Result>(
  programId: string,
  change: PlanChange,
  work: () => Promise<Result>,
): Promise<Result> {
  const shown = { programId, change }
  foreseen.add(shown)
  try {
    return await work()
  } finally {
    foreseen.delete(shown)
  }
}

/** A client's program, or a template. */
export function foreseePlan<Plan extends ProgramPlan | LaunchedProgram>(plan: Plan): Plan {
  return [...foreseen]
    .filter(({ programId }) => programId === plan.id)
    .reduce((changed, { change }) => change(changed), plan)
}

export function foreseeLaunch(launch: WorkoutLaunch): WorkoutLaunch {
  return [...foreseen].reduce(
    (changed, { programId, change }) => changeLaunchedProgram(changed, programId, change),
    launch,
  )
}
