/*
 * Joins each type of red flag to the watch that detects it and to its weight. Episodes look up the
 * watch here, run it day by day, and multiply the weight by the share of the finding's severity to
 * get the risk score. The shares also decide whether a signal got worse, so they must grow with
 * severity.
 */
import type { RedFlagSeverity, RedFlagType } from '@/domain/redFlag'

import { photoGap, trainerFeedbackOverdue, wellnessShake } from './checkIns'
import { chronicLowProtein, lapsedFoodLogging } from './food'
import {
  lowCompliance,
  mesocyclePhaseEnd,
  recurringSkip,
  rpeCreep,
  strengthRegression,
} from './training'
import type { Watch } from './watch'
import { stalledWeight, weightWrongDirection } from './weight'

interface Signal {
  watch: Watch
  /** The risk score of the signal at severity "danger". */
  weight: number
}

/**
 * The `Record` type demands a row for each flag type. At weight 50 a warning scores 25 and an info
 * 0. Sorting is stable, so current episodes of one client with equal scores keep the order of
 * these rows.
 */
export const signals: Readonly<Record<RedFlagType, Signal>> = {
  low_compliance: { watch: lowCompliance, weight: 50 },
  trainer_feedback_overdue: { watch: trainerFeedbackOverdue, weight: 40 },
  strength_regression: { watch: strengthRegression, weight: 45 },
  wellness_shake: { watch: wellnessShake, weight: 50 },
  weight_wrong_direction: { watch: weightWrongDirection, weight: 45 },
  stalled_weight: { watch: stalledWeight, weight: 30 },
  recurring_skip: { watch: recurringSkip, weight: 30 },
  rpe_creep: { watch: rpeCreep, weight: 30 },
  photo_gap: { watch: photoGap, weight: 20 },
  mesocycle_phase_end: { watch: mesocyclePhaseEnd, weight: 20 },
  lapsed_food_logging: { watch: lapsedFoodLogging, weight: 30 },
  chronic_low_protein: { watch: chronicLowProtein, weight: 30 },
}

/** The share of `Signal.weight` that counts at each severity. */
export const SEVERITY_SHARES: Readonly<Record<RedFlagSeverity, number>> = {
  danger: 1,
  warning: 0.5,
  info: 0,
}
