/*
 * Lets a signed-in client read their own programs: a list, one program in detail, and the date
 * each training day was last completed. The handlers take the client from the session, never from
 * the request, and a program named by id goes through `myProgram`, so another client's program and
 * a draft both end as not found. Nothing here writes.
 */
import * as z from 'zod'

import type { ProgramDayStatus } from '@/domain/workout'

import { createRoutes, readQuery } from '../../api/http'
import { signedInClient } from '../../api/people'
import { callerToday, fileUrl } from '../../api/request'
import { resultsOfProgram } from '../../workouts/results'
import { countCompletedSessions, isDone } from '../../workouts/sessions'
import { describeProgram } from '../descriptions'
import { programsOf, statusOn } from '../programs'
import { myProgram } from './plans'

const ofProgram = z.strictObject({ programId: z.string('Выберите программу') })

/** A client's own programs. */
export const routes = createRoutes()

routes.get('/my/program', (context) => {
  const today = callerToday(context)
  const own = programsOf(signedInClient(context).id, today)
  // The filter looks at the stored status, while the reply carries the status worked out for the
  // caller's current day.
  return context.json(
    own
      .filter(({ status }) => status !== 'Draft')
      .map((program) => ({
        id: program.id,
        name: program.name,
        status: statusOn(program, today),
        createdOnUtc: program.createdOnUtc,
      })),
  )
})

routes.get('/my/program/:id', (context) => {
  const program = myProgram(context, context.req.param('id'))
  const reader = {
    today: callerToday(context),
    fileUrl: (key: string | null) => fileUrl(context, key),
    completedSessions: countCompletedSessions(resultsOfProgram(program.id)),
    isForClient: true,
  }
  return context.json(describeProgram(program, reader))
})

routes.get('/my/workout-results/program-days-status', (context) => {
  const program = myProgram(context, readQuery(context, ofProgram).programId)
  const done = resultsOfProgram(program.id).filter(isDone)
  const days = program.trainingDays.map(({ id }): ProgramDayStatus => {
    // The dates are sorted as text, so the last one is the latest as long as they are written year
    // first. A day without a completed workout gives an empty list and so null.
    const dates = done.filter((row) => row.trainingDayId === id).map((row) => row.recordedDate)
    return { trainingDayId: id, lastCompletedDate: dates.sort().at(-1) ?? null }
  })
  return context.json(days)
})
