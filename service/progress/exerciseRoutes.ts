/*
 * Answers queries about strength, cardio and mobility progress, registering the same handlers once
 * for each entry of viewers. A handler first asks personOf whose data is meant, then reads the
 * query and picks finished results, and leaves the figures to the cardio, mobility and strength
 * helpers. The two windowed routes count back from the person's own today, while the lists and
 * records take results from all time.
 */
import * as z from 'zod'

import { ExerciseType } from '@/domain/exercise'
import type { CardioProgress, MobilityCompliance } from '@/domain/exerciseProgress'

import { createRoutes, readQuery } from '../api/http'
import { addDays } from '../dates'
import { cardioPoints, cardioRecords } from './cardio'
import { doneOfType, listExercises } from './exerciseDays'
import { mobilityItems } from './mobility'
import { strengthProgress, weightedResults } from './strength'
import { viewers } from './viewers'

const exercise = z.strictObject({ exerciseId: z.string() })
/**
 * Query values are text, hence the coercion. Only a missing weeksBack becomes 12; zero, negative
 * numbers and fractions are refused.
 */
const cardioCourse = exercise.extend({ weeksBack: z.coerce.number().int().min(1).default(12) })
const mobilityWindow = z.strictObject({ days: z.coerce.number().int().min(1).default(30) })

export const routes = createRoutes()

for (const { prefix, strength, cardio, personOf } of viewers) {
  // Here the exercise is optional: without one, strengthProgress gets undefined.
  routes.get(strength, (context) =>
    context.json(
      strengthProgress(personOf(context).id, readQuery(context, exercise.partial()).exerciseId),
    ),
  )

  // Without a prefix, a trainer asks about a client. This list then has another address, below the workouts.
  if (prefix) {
    routes.get(`${strength}/exercises`, (context) =>
      context.json(listExercises(weightedResults(personOf(context).id))),
    )
  }

  routes.get(`${cardio}/exercises`, (context) =>
    context.json(listExercises(doneOfType(personOf(context).id, ExerciseType.Cardio))),
  )

  routes.get(cardio, (context) => {
    const { id, today } = personOf(context)
    const { exerciseId, weeksBack } = readQuery(context, cardioCourse)
    // The window includes today, hence the 1: 12 weeks give 1 - 84 = -83, so 84 days in all.
    const since = addDays(today, 1 - weeksBack * 7)
    const done = doneOfType(id, ExerciseType.Cardio, since)
    const dataPoints = cardioPoints(done.filter((result) => result.exerciseId === exerciseId))
    const hasHeartRateData = dataPoints.some(({ avgHeartRate }) => avgHeartRate !== null)
    const answer: CardioProgress = { dataPoints, hasHeartRateData }
    return context.json(answer)
  })

  routes.get(`${cardio}/records`, (context) => {
    const { exerciseId } = readQuery(context, exercise)
    const done = doneOfType(personOf(context).id, ExerciseType.Cardio)
    return context.json(cardioRecords(done.filter((result) => result.exerciseId === exerciseId)))
  })

  routes.get(`${prefix}/mobility-compliance`, (context) => {
    const { id, today } = personOf(context)
    const { days } = readQuery(context, mobilityWindow)
    // Today counts as one of the days: 30 starts the window 29 days back.
    const since = addDays(today, 1 - days)
    const exercises = mobilityItems(doneOfType(id, ExerciseType.Mobility, since))
    const answer: MobilityCompliance = { exercises }
    return context.json(answer)
  })
}
