/*
 * Works out a trainer's progress through the setup checklist from the stored rows alone. Nothing
 * is recorded when a step happens: every call reads the tables of clients, programs, results and
 * check-ins again, turns them into one flag per step and adds up the weights of the finished
 * steps. A step can therefore become undone when the rows behind it go away. Whether the checklist
 * counts as completed comes from the trainer's archive flag, not from the percentage.
 */
import type { OnboardingProgress, OnboardingStepKey } from '@/domain/onboarding'

import { checkIns, checkInSchedules } from '../checkIns/checkIns'
import { clients, type Trainer } from '../people'
import type { TemplateRow } from '../programs/plan'
import { programs, templates } from '../programs/programs'
import { bodyWeights } from '../progress/progress'
import { results } from '../workouts/results'
import { onboardingLinks } from './links'

const EXERCISES_OF_A_PROGRAM = 3

/**
 * The weights add up to 100, so a plain sum is already the percentage; raising one means lowering
 * another. The order of the keys is the order of the steps in the answer.
 */
const WEIGHTS: Readonly<Record<OnboardingStepKey, number>> = {
  profile: 15,
  program: 10,
  client: 10,
  'program-assigned': 10,
  schedule: 15,
  'client-active': 10,
  progress: 10,
  feedback: 20,
}

/**
 * Counts over all days together, so three days with one exercise each are enough.
 */
const isFilled = ({ trainingDays }: TemplateRow): boolean =>
  trainingDays.flatMap(({ exercises }) => exercises).length >= EXERCISES_OF_A_PROGRAM

/** The completed steps. The demo client doesn't count as an invited client. */
function findDone({ id, avatarKey }: Trainer): Record<OnboardingStepKey, boolean> {
  const own = clients.filter(({ trainerId, isDemo }) => trainerId === id && !isDemo)
  const ownIds = new Set(own.map((client) => client.id))
  const isOfOwn = ({ clientId }: { clientId: string | null }): boolean =>
    clientId !== null && ownIds.has(clientId)

  const assigned = programs.filter(isOfOwn)
  const assignedIds = new Set(assigned.map((program) => program.id))
  // Results are matched through their program rather than a client, so only work on programs
  // assigned to the trainer's own clients counts.
  const recorded = results.filter(({ programId }) => assignedIds.has(programId))
  const sent = checkIns.filter((checkIn) => isOfOwn(checkIn) && checkIn.submittedOnUtc !== null)
  // A template alone can complete the `program` step, before anything has been assigned.
  const plans = [...templates.filter(({ trainerId }) => trainerId === id), ...assigned]
  return {
    profile: avatarKey !== null,
    program: plans.some(isFilled),
    client:
      own.length > 0 || onboardingLinks.find(({ trainerId }) => trainerId === id) !== undefined,
    'program-assigned': assigned.length > 0,
    schedule: checkInSchedules.find(isOfOwn) !== undefined,
    'client-active': own.some(({ accountId }) => accountId !== null),
    progress: recorded.length > 0 || sent.length > 0 || bodyWeights.find(isOfOwn) !== undefined,
    feedback: [...recorded, ...sent].some(({ feedback }) => feedback),
  }
}

export function describeProgress(trainer: Trainer): OnboardingProgress {
  const done = findDone(trainer)
  const keys = Object.keys(WEIGHTS) as OnboardingStepKey[]
  const steps = keys.map((key) => ({ key, weight: WEIGHTS[key], done: done[key] }))
  return {
    steps,
    progressPercent: steps.reduce((sum, step) => sum + (step.done ? step.weight : 0), 0),
    isCompleted: trainer.isChecklistArchived ?? false,
  }
}
