/*
 * Builds the single answer behind a client's dashboard: workouts, check-ins, weight and nutrition.
 * The handler finds the client and the caller's date once and hands both on, so that the parts
 * describe the same day. Check-ins, weight and nutrition are null when there is nothing to show.
 */
import type {
  CurrentWeight,
  DashboardSummary,
  NextCheckin,
  NutritionToday,
  PendingCheckin,
  TodayWorkout,
} from '@/domain/clientHome'

import { createRoutes } from '../api/http'
import { signedInClient } from '../api/people'
import { callerToday } from '../api/request'
import {
  isAway,
  openDueCheckIns,
  pendingCheckIns,
  schedulesOf,
  windowOpensOn,
} from '../checkIns/checkIns'
import { daysBetween } from '../dates'
import { describeDay } from '../nutrition/days'
import { fullName, trainers, type ClientRow } from '../people'
import { bodyWeights, datedRowsOf } from '../progress/progress'
import { STABLE_KG_PER_WEEK, weeklyWeightChange } from '../progress/weightTrend'
import { todaysWorkout, type PlannedWorkout } from '../workouts/results'
import { WorkoutDays } from './workoutDays'

function openCheckIn(clientId: string, today: string): PendingCheckin | null {
  const [checkIn] = pendingCheckIns(clientId)
  if (!checkIn) return null
  const { id: checkInId, dueDate } = checkIn
  return { checkInId, dueDate, daysRemaining: daysBetween(today, dueDate) }
}

function nextCheckIn(client: ClientRow, today: string): NextCheckin | null {
  if (isAway(client)) return null
  // Picks the schedule by the day its window opens, not by its due date. The comparison is
  // textual, so it needs dates that sort as text, such as 2024-05-09 before 2024-05-10.
  const [next] = schedulesOf(client.id).sort((a, b) =>
    windowOpensOn(a).localeCompare(windowOpensOn(b)),
  )
  if (!next) return null
  const nextWindowOpensOn = windowOpensOn(next)
  const daysRemaining = daysBetween(today, nextWindowOpensOn)
  return { nextDueDate: next.nextDueDate, nextWindowOpensOn, daysRemaining }
}

function describeWorkout({ program, day, alreadyRecordedToday }: PlannedWorkout): TodayWorkout {
  return {
    programId: program.id,
    dayId: day.id,
    dayName: day.name,
    programName: program.name,
    exerciseCount: day.exercises.length,
    alreadyRecordedToday,
  }
}

function currentWeight(clientId: string, today: string): CurrentWeight | null {
  const weighings = datedRowsOf(bodyWeights, clientId)
  // Relies on datedRowsOf returning the oldest weighing first.
  const latest = weighings.at(-1)
  if (!latest) return null
  const weeklyChange = weeklyWeightChange(weighings, today)
  // Without a weekly change the weight is still reported, only without a trend.
  if (weeklyChange === null) return { currentWeight: latest.weight, trend: null, weeklyChange }
  const direction = weeklyChange > 0 ? 'up' : 'down'
  // The threshold itself no longer counts as stable: were it 0.2, a change of -0.1 would be stable
  // and -0.2 would be down.
  const trend = Math.abs(weeklyChange) < STABLE_KG_PER_WEEK ? 'stable' : direction
  return { currentWeight: latest.weight, trend, weeklyChange }
}

function nutritionToday(clientId: string, today: string): NutritionToday | null {
  const { target, dayType } = describeDay(clientId, today, today)
  return target ? { ...target, isTrainingDay: dayType === 'training' } : null
}

export const routes = createRoutes()

routes.get('/my/dashboard', (context) => {
  const client = signedInClient(context)
  const today = callerToday(context)
  const trainer = trainers.get(client.trainerId)
  const workout = todaysWorkout(client.id, today)
  const workoutDays = new WorkoutDays(client.id, today)
  // Has to come before the summary, since openCheckIn and nextCheckIn read the check-ins and
  // schedules that this call may change.
  openDueCheckIns(client, today)
  const summary: DashboardSummary = {
    workoutStreak: workoutDays.streak(),
    pendingCheckin: openCheckIn(client.id, today),
    nextCheckin: nextCheckIn(client, today),
    todayWorkout: workout && describeWorkout(workout),
    currentWeight: currentWeight(client.id, today),
    nutritionPlan: nutritionToday(client.id, today),
    weekWorkouts: workoutDays.week(),
    trainerName: trainer ? fullName(trainer) : '',
  }
  return context.json(summary)
})
