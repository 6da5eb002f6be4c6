/*
 * Keeps the expected results of running writes in one list for the module, and lays them over
 * plans and the workout launch when these are shown.
 */
import { createForeseenChanges } from '@/core/foreseenChanges'
import type { PlanChange } from '@/domain/planChanges'
import type { ProgramPlan } from '@/domain/program'
import {
  changeLaunchedProgram,
  type LaunchedProgram,
  type WorkoutLaunch,
} from '@/domain/workoutLaunch'

const foreseen = createForeseenChanges<{ programId: string; change: PlanChange }>()

export const showWhile = foreseen.showWhile

/** Applies the expected results of running writes to a program or template. */
export function foreseePlan<Plan extends ProgramPlan | LaunchedProgram>(plan: Plan): Plan {
  // Changes build on each other in list order. Without any for this id, the same plan object is
  // returned.
  return foreseen
    .list()
    .filter(({ programId }) => programId === plan.id)
    .reduce((changed, { change }) => change(changed), plan)
}

/**
 * Changes aren't filtered here: each is passed on with its program's id.
 */
export function foreseeLaunch(launch: WorkoutLaunch): WorkoutLaunch {
  return foreseen
    .list()
    .reduce(
      (changed, { programId, change }) => changeLaunchedProgram(changed, programId, change),
      launch,
    )
}
