/*
 * Serves the reading of past results: a day's dates and summary, the previous result of an
 * exercise, and the feedback that a client has received. The routes for days and previous results
 * are built per area, which supplies the access check and the prefix. They rely on results being
 * sorted newest first before one is picked. The feedback list instead starts from the signed-in
 * client and spans their programs.
 */
import * as z from 'zod'

import type { WorkoutFeedbackItem } from '@/domain/workout'

import { createRoutes, readQuery, type ApiContext } from '../api/http'
import { signedInClient } from '../api/people'
import { fileUrl } from '../api/request'
import { programs } from '../programs/programs'
import { date } from '../programs/routes/schemas'
import { areas, ofClient, ofClients, type Area } from './areas'
import { nameOf, summarizeDay } from './daySummary'
import {
  describeFeedback,
  describeResult,
  results,
  resultsOfExercise,
  resultsOfProgram,
} from './results'
import { isDone, type ResultRow } from './sessions'
import { describeSets } from './setsText'

const id = z.string().min(1)
const trainingDay = z.strictObject({ programId: id, trainingDayId: id })
const summary = trainingDay.extend({ date: date.optional() })
/**
 * The default of beforeDate lies so far ahead that leaving it out excludes practically nothing.
 */
const previous = z.strictObject({
  programId: id,
  exerciseEntryId: id,
  effectiveExerciseId: id.optional(),
  beforeDate: date.default('9999-12-31'),
})

/**
 * ISO dates compare correctly as strings. Within one date, the record created later comes first.
 */
const newestFirst = (a: ResultRow, b: ResultRow): number =>
  b.recordedDate.localeCompare(a.recordedDate) || b.createdOnUtc.localeCompare(a.createdOnUtc)

/**
 * Returns the day's results of every date, since one caller lists the dates and the other filters
 * by one. Without a date in the query, it gives the date of the newest result, or undefined if
 * there are no results.
 */
function readDay(context: ApiContext, area: Area) {
  const { programId, trainingDayId, date } = readQuery(context, summary)
  // Throws for callers who may not read the program, so it has to come before its results are
  // used.
  const program = area.readable(context, programId)
  const recorded = resultsOfProgram(programId)
    .filter((result) => result.trainingDayId === trainingDayId)
    .sort(newestFirst)
  return { program, trainingDayId, recorded, date: date ?? recorded[0]?.recordedDate }
}

function dayRoutes(area: Area) {
  const routes = createRoutes()

  routes.get('/day-dates', (context) => {
    const { recorded } = readDay(context, area)
    // A Set keeps the order of insertion, so the distinct dates remain newest first.
    return context.json([...new Set(recorded.map(({ recordedDate }) => recordedDate))])
  })

  routes.get('/day-summary', (context) => {
    const { program, trainingDayId, recorded, date } = readDay(context, area)
    const ofDate = recorded.filter(({ recordedDate }) => recordedDate === date)
    // Without results on that date the answer is an empty 204, not a summary full of zeros.
    if (ofDate.length === 0) return context.body(null, 204)
    return context.json(
      summarizeDay(program, trainingDayId, ofDate, (key) => fileUrl(context, key)),
    )
  })

  return routes
}

function previousRoutes(area: Area) {
  const routes = createRoutes()

  /**
   * Prefers results of the same program entry, since heavy and light days have different weights. Skipped
   * results are ignored.
   */
  routes.get('/previous', (context) => {
    const search = readQuery(context, previous)
    const { programId, exerciseEntryId, beforeDate } = search
    const program = area.readable(context, programId)
    const entries = program.trainingDays.flatMap(({ exercises }) => exercises)
    const planned = entries.find((entry) => entry.id === exerciseEntryId)
    // The query may name the exercise that is really done, such as an alternative; otherwise the
    // planned one is looked for.
    const effectiveExerciseId = search.effectiveExerciseId ?? planned?.exerciseId ?? ''
    // The bound is exclusive, so a workout's own results aren't offered as its predecessor when
    // its date is passed.
    const earlier = resultsOfExercise(program, effectiveExerciseId)
      .filter((result) => isDone(result) && result.recordedDate < beforeDate)
      .sort(newestFirst)
    // The list is sorted, so `find` yields the newest result of this entry. If another entry has a
    // result from the 10th and this one from the 8th, the one from the 8th wins.
    const latest =
      earlier.find((result) => result.exerciseEntryId === exerciseEntryId) ?? earlier[0]
    if (!latest) return context.body(null, 204)
    return context.json(describeResult(latest, effectiveExerciseId, (key) => fileUrl(context, key)))
  })

  return routes
}

export const routes = createRoutes()

// Each area needs a router of its own, because the handlers hold on to its access check.
for (const area of areas) routes.route(area.prefix, previousRoutes(area))
// Trainers read the days of their own training at the same address as those of clients.
for (const area of [ofClients, ofClient]) routes.route(area.prefix, dayRoutes(area))

const page = z.strictObject({
  limit: z.coerce.number().int().min(1).max(100).default(20),
  offset: z.coerce.number().int().min(0).default(0),
})

/**
 * Feedback without a time of answer is sorted by the date of its workout.
 */
const answeredAt = ({ answeredOnUtc, recordedDate }: ResultRow): string =>
  answeredOnUtc ?? recordedDate

routes.get('/my/workout-results/feedback', (context) => {
  const client = signedInClient(context)
  const { limit, offset } = readQuery(context, page)
  // Filtering and sorting precede the slice, so offset and limit count only this client's answered
  // results: offset 20 with limit 20 gives the 21st to the 40th.
  const answered = results
    .filter(({ programId, feedback }) => {
      return feedback !== undefined && programs.get(programId)?.clientId === client.id
    })
    .sort((a, b) => answeredAt(b).localeCompare(answeredAt(a)) || newestFirst(a, b))
    .slice(offset, offset + limit)
  return context.json(
    answered.flatMap(({ feedback, ...row }): WorkoutFeedbackItem | [] => {
      const program = programs.get(row.programId)
      const day = program?.trainingDays.find((day) => day.id === row.trainingDayId)
      // The filter above has already ensured both; the check narrows the types and doesn't shorten
      // the page.
      if (!feedback || !program) return []
      return {
        workoutResultId: row.id,
        exerciseName: nameOf(row.exerciseId),
        programName: program.name,
        trainingDayName: day?.name ?? '',
        recordedDate: row.recordedDate,
        sets: describeSets(row.sets),
        feedback: describeFeedback(feedback, (key) => fileUrl(context, key)),
      }
    }),
  )
})
