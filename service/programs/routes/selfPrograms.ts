/*
 * Lets signed-in trainers read, activate, complete and delete the programs they follow themselves.
 * Reads join a program row with the caller's date and a fresh count of completed sessions before
 * the row becomes a response. Routes with an id first resolve it through `selfProgram`, then act
 * on the row it returns.
 */
import type { SelfProgramHistoryItem, SelfTrainingProgram } from '@/domain/program'

import { createRoutes, problem, type ApiContext } from '../../api/http'
import { signedInTrainer } from '../../api/people'
import { callerToday, fileUrl } from '../../api/request'
import { removeProgram, resultsOfProgram } from '../../workouts/results'
import { countCompletedSessions } from '../../workouts/sessions'
import { describeSelfProgram, summarizeProgram } from '../descriptions'
import type { ProgramRow } from '../plan'
import { activateProgram, currentSelfProgramOf, programs, selfProgramsOf } from '../programs'
import { selfProgram } from './plans'

/**
 * Counted from the results on each request, so there is no stored counter here to keep in step
 * when results change.
 */
const countSessions = ({ id }: ProgramRow): number => countCompletedSessions(resultsOfProgram(id))

const describe = (context: ApiContext, program: ProgramRow): SelfTrainingProgram =>
  describeSelfProgram(program, {
    today: callerToday(context),
    fileUrl: (key) => fileUrl(context, key),
    completedSessions: countSessions(program),
  })

/** The programs by which trainers train themselves. */
export const routes = createRoutes()

routes.get('/', (context) => {
  const current = currentSelfProgramOf(signedInTrainer(context).id)
  // Having no current program is a normal state, so it is answered with an empty 204 and not an
  // error.
  return current ? context.json(describe(context, current)) : context.body(null, 204)
})

routes.get('/history', (context) => {
  // Read once, so that the whole list is judged by the same date.
  const today = callerToday(context)
  const history = selfProgramsOf(signedInTrainer(context).id).map(
    (program): SelfProgramHistoryItem => {
      const { id, name, status, startDate, endDate, completionRatePercentage } = summarizeProgram(
        program,
        today,
        countSessions(program),
      )
      // Naming the fields keeps everything else in the summary out of the response.
      return { id, name, status, startDate, endDate, completionRatePercentage }
    },
  )
  return context.json(history)
})

// Matches hexadecimal ids only, since other routes have words in this place.
routes.get('/:id{[\\da-f-]+}', (context) =>
  context.json(describe(context, selfProgram(context, context.req.param('id')))),
)

routes.put('/:id/activate', (context) => {
  const program = selfProgram(context, context.req.param('id'))
  // This must run before `activateProgram`: throwing here leaves the program as it was.
  if (program.status !== 'Draft') {
    throw problem(409, { detail: 'Активировать можно только черновик' })
  }
  activateProgram(program)
  return context.body(null, 204)
})

routes.post('/:id/complete', (context) => {
  const program = selfProgram(context, context.req.param('id'))
  // This check stops only drafts. Completing a completed program writes the same status again and
  // also gives 204.
  if (program.status === 'Draft') throw problem(409, { detail: 'Программа ещё не началась' })
  programs.update(program.id, { status: 'Completed' })
  return context.body(null, 204)
})

routes.delete('/:id', (context) => {
  removeProgram(selfProgram(context, context.req.param('id')).id)
  return context.body(null, 204)
})
