import * as z from 'zod'

import { ExerciseType } from '@/domain/exercise'
import type { CardioProgress, MobilityCompliance } from '@/domain/exerciseProgress'

import { createRoutes, readQuery } from '../api/http'
import { signedInClient } from '../api/people'
import { addDays } from '../dates'
import { cardioPoints, cardioRecords } from './cardio'
import { doneOfType, listExercises } from './exerciseDays'
import { mobilityItems } from './mobility'
import { strengthProgress, weightedResults } from './strength'
import { viewers } from './viewers'

const exercise = z.object({ exerciseId: z.string() })
const cardioCourse = exercise.extend({ weeksBack: z.coerce.number().int().min(1).default(12) })
const mobilityWindow = z.object({ days: z.coerce.number().int().min(1).default(30) })

export const routes = createRoutes()

routes.get('/my/strength-progress/exercises', (context) =>
  context.json(listExercises(weightedResults(signedInClient(context).id))),
)

for (const { prefix, clientOf, todayOf } of viewers) {
  routes.get(`${prefix}/strength-progress`, (context) => {
    const progress = strengthProgress(clientOf(context).id, context.req.query('exerciseId'))
    return context.json(progress)
  })

  routes.get(`${prefix}/cardio-progress/exercises`, (context) =>
    context.json(listExercises(doneOfType(clientOf(context).id, ExerciseType.Cardio))),
  )

  routes.get(`${prefix}/cardio-progress`, (context) => {
    const client = clientOf(context)
    const { exerciseId, weeksBack } = readQuery(context, cardioCourse)
    const since = addDays(todayOf(context, client), 1 - weeksBack * 7)
    const done = doneOfType(client.id, ExerciseType.Cardio, since)
    const dataPoints = cardioPoints(done.filter((result) => result.exerciseId === exerciseId))
    const hasHeartRateData = dataPoints.some(({ avgHeartRate }) => avgHeartRate !== null)
    const answer: CardioProgress = { dataPoints, hasHeartRateData }
    return context.json(answer)
  })

  routes.get(`${prefix}/cardio-progress/records`, (context) => {
    const { exerciseId } = readQuery(context, exercise)
    const done = doneOfType(clientOf(context).id, ExerciseType.Cardio)
    return context.json(cardioRecords(done.filter((result) => result.exerciseId === exerciseId)))
  })

  routes.get(`${prefix}/mobility-compliance`, (context) => {
    const client = clientOf(context)
    const { days } = readQuery(context, mobilityWindow)
    const since = addDays(todayOf(context, client), 1 - days)
    const exercises = mobilityItems(doneOfType(client.id, ExerciseType.Mobility, since))
    const answer: MobilityCompliance = { exercises }
    return context.json(answer)
  })
}
