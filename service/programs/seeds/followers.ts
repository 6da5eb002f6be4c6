import type { PlanSeed } from './planning'
import {
  atHome,
  balance,
  firstSteps,
  glutes,
  healthyBack,
  onTheRoad,
  runAndLift,
  unfinished,
} from './plans/everyday'
import { broSplit, powerlifting, pushPullLegs, upperLower } from './plans/strength'

export const allPlans: readonly PlanSeed[] = [
  upperLower,
  pushPullLegs,
  powerlifting,
  broSplit,
  firstSteps,
  atHome,
  glutes,
  healthyBack,
  balance,
  runAndLift,
  onTheRoad,
  unfinished,
]

/** The plans of the second trainer. */
export const fewPlans: readonly PlanSeed[] = [upperLower, firstSteps, balance]

/** Which plans clients follow, one mesocycle after the other; the last one goes on. */
export const plansOf: Readonly<Record<string, readonly PlanSeed[]>> = {
  anna: [glutes, upperLower],
  demo: [firstSteps],
  dmitry: [powerlifting],
  elena: [healthyBack],
  ekaterina: [atHome],
  sergey: [healthyBack, firstSteps],
  olga: [glutes],
  maksim: [runAndLift],
  natalya: [balance],
  artyom: [firstSteps, upperLower],
  yulia: [pushPullLegs],
  pavel: [upperLower, onTheRoad],
  kristina: [firstSteps],
  roman: [pushPullLegs],
  svetlana: [healthyBack],
  igor: [firstSteps],
  alina: [atHome],
  vladimir: [balance],
  sonya: [glutes],
  grigory: [broSplit],
  viktoria: [firstSteps],
  nikita: [firstSteps],
  anton: [upperLower],
  irina: [atHome],
  konstantin: [onTheRoad],
  lyudmila: [balance],
  oleg: [firstSteps, upperLower],
  veronika: [firstSteps],
  fyodor: [pushPullLegs],
  galina: [balance],
  marat: [broSplit],
  ilya: [upperLower],
  kira: [firstSteps],
  boris: [balance],
}

/** Drafts for clients who are about to begin. */
export const draftsFor: Readonly<Record<string, PlanSeed>> = { darya: glutes, tamara: balance }

/** Whoever tries the application as one of these finds a workout planned for today. */
export const trainsToday: readonly string[] = ['anna', 'ilya']
