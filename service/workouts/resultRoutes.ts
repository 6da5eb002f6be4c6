/*
 * Serves the recording, correcting and reading of workout results over HTTP, with the same routes
 * built for each area. A new result is checked against its program, its date and the results
 * already there, then built from an empty row by `applyRecording`, given its files and saved. A
 * change runs through the same function from the stored row, with further tests for repeated and
 * outdated writes. Saving also keeps the workout's notification in step with the table, whereas
 * changes of attachments put the row directly.
 */
import { randomUUID } from 'node:crypto'

import {
  createRoutes,
  found,
  hasField,
  problem,
  readBody,
  readQuery,
  type ApiContext,
} from '../api/http'
import { signedInPerson } from '../api/people'
import { fileUrl } from '../api/request'
import { takeBackWorkout, tellOfWorkout } from '../notifications/events'
import { fullName } from '../people'
import type { PlannedExercise, ProgramRow } from '../programs/plan'
import { refuseFuture } from '../progress/figures'
import { checkFiles } from '../storage/uploads'
import { approveAlternative } from './approval'
import { areas, athleteOf, ofClients, type Area } from './areas'
import { findPlanned } from './choice'
import { prescribedSets } from './measures'
import { applyRecording, attach, type Recording } from './recording'
import { describeDayResults, results, resultsOfProgram } from './results'
import { isDone, isSameResult, type ResultRow } from './sessions'
import {
  attachment,
  completion,
  correction,
  libraryPick,
  record,
  repeatedRecord,
  skip,
  type NewResult,
} from './writes'

/**
 * Allows one result for each program entry and date. The entry counts and not the exercise, so a
 * substituted exercise still takes up the place of the planned one.
 */
function refuseSecond({ programId, exerciseEntryId, recordedDate }: NewResult): void {
  const isRecorded = resultsOfProgram(programId).some(
    (result) => result.exerciseEntryId === exerciseEntryId && result.recordedDate === recordedDate,
  )
  if (!isRecorded) return
  throw problem(409, {
    detail: 'Упражнение уже записано на эту дату',
    error_code: 'WorkoutResults.AlreadyExists',
  })
}

/** Withdraws the notification if no exercise of the workout is left as done. */
export function followNews(program: ProgramRow, { trainingDayId, recordedDate }: ResultRow): void {
  const client = athleteOf(program)
  // Reads the table as it is now, so a changed result must be stored before this is called;
  // otherwise its old state would decide.
  const isWorkout = resultsOfProgram(program.id).some(
    (result) =>
      result.trainingDayId === trainingDayId &&
      result.recordedDate === recordedDate &&
      isDone(result),
  )
  if (client && !isWorkout) takeBackWorkout(client, trainingDayId, recordedDate)
}

function save(result: ResultRow, { by }: Area, program: ProgramRow): void {
  // A row that isn't stored yet is a new result, so this test has to come before the put below.
  // Corrections don't pass through the approval again.
  if (by === 'trainer' && !results.get(result.id)) approveAlternative(program, result)
  results.put(result)
  const client = athleteOf(program)
  const day = program.trainingDays.find(({ id }) => id === result.trainingDayId)
  // A result that isn't done sends nothing, and neither does one whose day is no longer in the
  // program. `followNews` runs afterwards in both cases, so correcting the last done exercise to a
  // skipped one can withdraw the notification.
  if (client && day && isDone(result)) {
    tellOfWorkout(client, by, { day, date: result.recordedDate })
  }
  followNews(program, result)
}

function checkVideos(
  context: ApiContext,
  { clientId }: ProgramRow,
  videos: readonly { storageKey: string }[],
): void {
  const keys = videos.map(({ storageKey }) => storageKey)
  checkFiles(context, keys, { categories: ['workout-video'], clientId })
}

type Adapt = (write: NewResult, planned: PlannedExercise) => Recording

/**
 * The spread comes first so that the status and the prescribed sets win over fields of the same
 * name in the body. Code 1 stands for 'Completed'.
 */
export const asPlanned: Adapt = (write, planned) => ({
  ...write,
  status: 1,
  sets: prescribedSets(planned, write),
})

/** Returns the new result's id. */
export function createResult(
  context: ApiContext,
  area: Area,
  write: NewResult,
  adapt: Adapt = (write) => write,
): string {
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = write
  // Access, the planned entry, the date and duplicates are checked before the row is built.
  // `applyRecording` can still throw after that, but nothing is stored until `save`, so a refused
  // write leaves no result behind.
  const program = area.editable(context, programId)
  const planned = found(findPlanned(program, write), 'Упражнение программы')
  refuseFuture(recordedDate, 'WorkoutResults.FutureDate')
  refuseSecond(write)
  const { trainer, client } = signedInPerson(context)
  // An empty former row lets a new result share `applyRecording` with a correction. Its
  // 'Completed' is the starting status when the body sends no code.
  const empty: ResultRow = {
    id: randomUUID(),
    programId,
    trainingDayId,
    exerciseEntryId,
    exerciseId: planned.exerciseId,
    recordedDate,
    recordedBy: fullName(trainer ?? client),
    status: 'Completed',
    sets: [],
    createdOnUtc: versionOf(write),
    operationId: write.clientOperationId,
  }
  const place = { by: area.by, program, planned }
  const recorded = applyRecording(empty, adapt(write, planned), place)
  const { attachmentKeys = [] } = write
  checkVideos(context, program, attachmentKeys)
  save(attach(recorded, attachmentKeys, randomUUID), area, program)
  return empty.id
}

async function create(
  context: ApiContext,
  area: Area,
  schema: typeof skip | typeof completion | typeof record = record,
  adapt?: Adapt,
): Promise<Response> {
  // The `libraryPick` fields belong to the schema only in the trainer's area, and not for a skip,
  // where no exercise is performed.
  const hasLibrary = area.by === 'trainer' && schema !== skip
  const write: NewResult = await readBody(context, hasLibrary ? schema.extend(libraryPick) : schema)
  return context.json(createResult(context, area, write, adapt), 201)
}

/** The time at which the user entered the content, by which the newest content is recognised. */
function versionOf({ clientCapturedAtUtc }: { clientCapturedAtUtc?: string }, since = ''): string {
  // The client's time counts only strictly between `since` and now. With `since` at 10:00 and now
  // at 12:00, 11:00 is kept, while 09:00 and 13:00 both give 12:00. The comparison is of text,
  // which needs ISO times of one format.
  const now = new Date().toISOString()
  const isUsable = clientCapturedAtUtc && clientCapturedAtUtc > since && clientCapturedAtUtc < now
  return isUsable ? clientCapturedAtUtc : now
}

function editableResult(context: ApiContext, area: Area) {
  // The program is taken from the stored row, so access depends on where the result belongs and
  // not on what the body says.
  const stored = found(results.get(context.req.param('id') ?? ''), 'Результат')
  return { stored, program: area.editable(context, stored.programId) }
}

async function update(context: ApiContext, area: Area): Promise<Response> {
  const { stored, program } = editableResult(context, area)
  const isCorrection = await hasField(context, 'resultId')
  const write = await readBody(context, isCorrection ? correction : repeatedRecord)
  const place = { by: area.by, program, planned: findPlanned(program, stored) }
  const changed = applyRecording(stored, write, place)
  // Comes before the test for outdated writes, so a repeat that alters nothing succeeds even with
  // an old time, and causes neither a new version nor a notification.
  if (isSameResult(changed, stored)) return context.body(null, 204)

  const { clientCapturedAtUtc: seen } = write
  const operationId = 'clientOperationId' in write ? write.clientOperationId : undefined
  const version = stored.modifiedOnUtc ?? stored.createdOnUtc
  // A write with the operation id of the stored row may be older than its version. If the version
  // is 10:05, a write entered at 10:00 gets the 409, but under the same operation id it is saved,
  // with the present time as its version.
  const isNewerTry = operationId !== undefined && operationId === stored.operationId
  if (seen && seen < version && !isNewerTry) {
    throw problem(409, {
      detail: 'Результат уже изменён',
      error_code: 'WorkoutResults.StaleOfflineWrite',
    })
  }
  save({ ...changed, modifiedOnUtc: versionOf(write, version), operationId }, area, program)
  return context.body(null, 204)
}

function resultRoutes(area: Area) {
  const routes = createRoutes()

  routes.post('/', (context) => create(context, area))

  routes.post('/skip', (context) =>
    create(context, area, skip, ({ note, isDeload, deloadReasonId }) => {
      // Passes on no sets, because a skip with sets would end as 'Completed'.
      return { status: 3, note, isDeload, deloadReasonId }
    }),
  )

  routes.post('/complete-from-prescription', (context) =>
    create(context, area, completion, asPlanned),
  )

  routes.get('/day-results', (context) => {
    const { programId, trainingDayId } = readQuery(
      context,
      skip.pick({ programId: true, trainingDayId: true }),
    )
    const program = area.readable(context, programId)
    return context.json(describeDayResults(program, trainingDayId, (key) => fileUrl(context, key)))
  })

  routes.put('/:id', (context) => update(context, area))

  routes.post('/:id/attachments', async (context) => {
    const { stored, program } = editableResult(context, area)
    const video = await readBody(context, attachment)
    checkVideos(context, program, [video])
    // Put without `save`, so a new file sends no notification and leaves `modifiedOnUtc` as it
    // was. An offline correction doesn't become outdated through it.
    results.put(attach(stored, [video], randomUUID))
    return context.body(null, 204)
  })

  routes.delete('/:id/attachments/:attachmentId', (context) => {
    const { stored } = editableResult(context, area)
    const { attachmentId } = context.req.param()
    // An unknown id removes nothing and still answers 204, so a deletion can be repeated.
    const attachments = stored.attachments?.filter(({ id }) => id !== attachmentId)
    results.put({ ...stored, attachments })
    return context.body(null, 204)
  })

  return routes
}

export const routes = createRoutes()

for (const area of areas) routes.route(area.prefix, resultRoutes(area))

routes.post('/workout-results/by-trainer', (context) => create(context, ofClients))
