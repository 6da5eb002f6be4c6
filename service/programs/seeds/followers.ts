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

/** The plans of each client's successive mesocycles. The last one is current. */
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

/** Drafts for clients without a program. */
export const draftsFor: Readonly<Record<string, PlanSeed>> = { darya: glutes, tamara: balance }

/** These clients always have a workout planned for today, for trying the application. */
export const trainsToday: readonly string[] = ['anna', 'ilya']
