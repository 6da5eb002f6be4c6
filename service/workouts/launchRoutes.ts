import * as z from 'zod'

import { ClientStatus } from '@/domain/client'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { createRoutes, found, readBody, readQuery } from '../api/http'
import { signedInTrainer } from '../api/people'
import { callerToday, fileUrl } from '../api/request'
import { clients, fullName } from '../people'
import { activeProgramOf } from '../programs/programs'
import { editableProgram, ownProgram } from '../programs/routes/plans'
import { date } from '../programs/routes/schemas'
import { endDeload, startDeload } from './deloads'
import { describeLaunch } from './launch'
import { describeResultsByDay, resultsByProgram, resultsOfProgram } from './results'

const session = z.object({
  trainingDayId: z.string('Выберите тренировочный день'),
  recordedDate: date,
})
const deload = session.extend({ reasonId: z.literal([1, 2, 3, 4], 'Выберите причину') })

/** What the trainer needs to record workouts with a client. */
export const routes = createRoutes()

routes.get('/:id/days/:dayId/results', (context) => {
  const program = ownProgram(context, context.req.param('id'))
  const recorded = resultsOfProgram(program.id)
  const byDay = describeResultsByDay(program, recorded, (key) => fileUrl(context, key))
  const day = byDay.find(({ dayId }) => dayId === context.req.param('dayId'))
  return context.json(found(day, 'Тренировочный день').results)
})

routes.post('/:id/deload', async (context) => {
  const program = editableProgram(context, context.req.param('id'))
  const entered = await readBody(context, deload)
  found(
    program.trainingDays.find(({ id }) => id === entered.trainingDayId),
    'Тренировочный день',
  )
  startDeload(program, entered)
  return context.body(null, 204)
})

routes.post('/:id/deload/complete', (context) => {
  const program = editableProgram(context, context.req.param('id'))
  endDeload(program, readQuery(context, session))
  return context.body(null, 204)
})

export const launchRoutes = createRoutes()

launchRoutes.get('/workout-launch', (context) => {
  const trainer = signedInTrainer(context)
  const reader = {
    today: callerToday(context),
    fileUrl: (key: string | null) => fileUrl(context, key),
  }
  const results = resultsByProgram()
  const cards = clients
    .filter(
      ({ trainerId, statusId }) => trainerId === trainer.id && statusId !== ClientStatus.Archived,
    )
    .map((client) => ({ id: client.id, name: fullName(client) }))
    .sort((a, b) => a.name.localeCompare(b.name, 'ru'))
    .flatMap((client) => {
      const program = activeProgramOf(client.id, reader.today)
      return program ? describeLaunch(client, program, results.get(program.id) ?? [], reader) : []
    })
  const answer: WorkoutLaunch = { clients: cards }
  return context.json(answer)
})
