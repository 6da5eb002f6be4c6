import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { createRoutes, found, problem, readBody, readQuery, type ApiContext } from '../api/http'
import { signedInClient, signedInTrainer } from '../api/people'
import { fileUrl } from '../api/request'
import { fullName } from '../people'
import type { ProgramRow } from '../programs/plan'
import { programs } from '../programs/programs'
import { editableProgram } from '../programs/routes/plans'
import { date } from '../programs/routes/schemas'
import { applyRecording, attach, prescribedSets, type Recording } from './recording'
import { describeResultsByDay, results, resultsOfProgram } from './results'
import type { ResultRow } from './sessions'

const id = z.string().min(1)
const measure = z.number('Укажите число').min(0, 'Число не может быть меньше нуля').nullable()
const scale = (from: number, to: number) =>
  z.number().min(from, `От ${from} до ${to}`).max(to, `От ${from} до ${to}`).nullable()

const set = z.object({
  setNumber: z.int().min(1),
  weight: measure.default(null),
  reps: measure.default(null),
  rpe: scale(1, 10).default(null),
  rir: scale(0, 5).default(null),
  durationSeconds: measure.default(null),
  avgHr: measure.default(null),
  maxHr: measure.default(null),
  distanceMeters: measure.default(null),
  holdSeconds: measure.default(null),
  difficulty: scale(1, 5).default(null),
  feedbackModeId: z.literal([1, 2]).nullish(),
})

const attachment = z.object({
  storageKey: z.string().regex(/^[\w/-]+\.(mp4|mov)$/, 'Сначала загрузите видео'),
  contentType: z.string(),
  fileSize: z.number(),
  setNumber: z.int().min(1).nullish(),
})

const content = z.object({
  status: z.literal([1, 2, 3, 4]).optional(),
  sets: z.array(set).optional(),
  note: z.string().max(2000, 'Заметка — не больше 2000 символов').nullish(),
  isDeload: z.boolean().optional(),
  deloadReasonId: z.literal([1, 2, 3, 4]).nullish(),
  allowedSubstitutionId: z.string().nullish(),
  adHocExerciseId: z.string().nullish(),
  adHocSystemExerciseId: z.string().nullish(),
  performedExercise: z.object({ exerciseId: id }).nullish(),
  substitutionReason: z.string().nullish(),
  clientCapturedAtUtc: z.iso
    .datetime()
    .transform((time) => new Date(time).toISOString())
    .optional(),
  clientOperationId: z.string().optional(),
})

const creation = content.extend({
  programId: id,
  trainingDayId: id,
  exerciseEntryId: id,
  recordedDate: date,
  attachmentKeys: z.array(attachment).default([]),
})

/** Who records where; the rules are the same for all. */
interface Area {
  prefix: string
  /** A program whose results the caller may change. */
  findProgram: (context: ApiContext, programId: string) => ProgramRow
  callerName: (context: ApiContext) => string
}

const trainerName = (context: ApiContext): string => fullName(signedInTrainer(context))

const ofClients: Area = {
  prefix: '/workout-results',
  findProgram: editableProgram,
  callerName: trainerName,
}

const ownTraining: Area = {
  prefix: '/my-training/workout-results',
  findProgram(context, programId) {
    const program = editableProgram(context, programId)
    return found(program.clientId === null ? program : undefined, 'Программа')
  },
  callerName: trainerName,
}

const ofClient: Area = {
  prefix: '/my/workout-results',
  findProgram(context, programId) {
    const client = signedInClient(context)
    const program = programs.get(programId)
    const isOwn = program?.clientId === client.id && program.status !== 'Draft'
    return found(isOwn ? program : undefined, 'Программа')
  },
  callerName: (context) => fullName(signedInClient(context)),
}

function findEntry({ trainingDays }: ProgramRow, dayId: string, entryId: string) {
  const day = trainingDays.find(({ id }) => id === dayId)
  return found(
    day?.exercises.find(({ id }) => id === entryId),
    'Упражнение программы',
  )
}

async function create(
  context: ApiContext,
  area: Area,
  adapt: (recording: z.output<typeof creation>, program: ProgramRow) => Recording,
): Promise<Response> {
  const write = await readBody(context, creation)
  const { programId, trainingDayId, exerciseEntryId, recordedDate } = write
  const program = area.findProgram(context, programId)
  const entry = findEntry(program, trainingDayId, exerciseEntryId)
  const isRecorded = resultsOfProgram(programId).some(
    (result) => result.exerciseEntryId === entry.id && result.recordedDate === recordedDate,
  )
  if (isRecorded) {
    throw problem(409, {
      detail: 'Упражнение уже записано на эту дату',
      error_code: 'WorkoutResults.AlreadyExists',
    })
  }
  const empty: ResultRow = {
    id: randomUUID(),
    programId,
    trainingDayId,
    exerciseEntryId,
    exerciseId: entry.exerciseId,
    recordedDate,
    recordedBy: area.callerName(context),
    status: 'Completed',
    sets: [],
    createdOnUtc: versionOf(write),
    operationId: write.clientOperationId,
  }
  const recorded = applyRecording(empty, adapt(write, program), program, entry)
  const result = results.put(attach(recorded, write.attachmentKeys, randomUUID))
  return context.json(result.id, 201)
}

/** When the content was typed, so that what was typed later is recognised as newer. */
function versionOf({ clientCapturedAtUtc }: { clientCapturedAtUtc?: string }, since = ''): string {
  const now = new Date().toISOString()
  const isUsable = clientCapturedAtUtc && clientCapturedAtUtc > since && clientCapturedAtUtc < now
  return isUsable ? clientCapturedAtUtc : now
}

function editableResult(context: ApiContext, area: Area) {
  const stored = found(results.get(context.req.param('id') ?? ''), 'Результат')
  const program = area.findProgram(context, stored.programId)
  const { trainingDayId, exerciseEntryId } = stored
  return { stored, program, entry: findEntry(program, trainingDayId, exerciseEntryId) }
}

async function update(context: ApiContext, area: Area): Promise<Response> {
  const { stored, program, entry } = editableResult(context, area)
  const write = await readBody(context, content)
  const changed = applyRecording(stored, write, program, entry)
  const isSentAgain = JSON.stringify(changed) === JSON.stringify(stored)
  if (isSentAgain) return context.body(null, 204)

  const { clientCapturedAtUtc: seen, clientOperationId: operationId } = write
  const version = stored.modifiedOnUtc ?? stored.createdOnUtc
  const isCorrection = operationId !== undefined && operationId === stored.operationId
  if (seen && seen < version && !isCorrection) {
    throw problem(409, {
      detail: 'Результат уже изменён',
      error_code: 'WorkoutResults.StaleOfflineWrite',
    })
  }
  results.put({ ...changed, modifiedOnUtc: versionOf(write, version), operationId })
  return context.body(null, 204)
}

function resultRoutes(area: Area) {
  const routes = createRoutes()

  routes.post('/', (context) => create(context, area, (write) => write))

  routes.post('/skip', (context) =>
    create(context, area, ({ note, isDeload, deloadReasonId }) => {
      return { status: 3, note, isDeload, deloadReasonId }
    }),
  )

  routes.post('/complete-from-prescription', (context) =>
    create(context, area, (write, program) => {
      const entry = findEntry(program, write.trainingDayId, write.exerciseEntryId)
      const alternative = entry.alternatives.find(({ id }) => id === write.allowedSubstitutionId)
      return { ...write, status: 1, sets: prescribedSets(alternative?.ownWork ?? entry) }
    }),
  )

  routes.get('/day-results', (context) => {
    const { programId, trainingDayId } = readQuery(
      context,
      creation.pick({ programId: true, trainingDayId: true }),
    )
    const program = area.findProgram(context, programId)
    const recorded = resultsOfProgram(programId)
    const byDay = describeResultsByDay(program, recorded, (key) => fileUrl(context, key))
    const day = byDay.find(({ dayId }) => dayId === trainingDayId)
    return context.json(found(day, 'Тренировочный день').results)
  })

  routes.put('/:id', (context) => update(context, area))

  routes.post('/:id/attachments', async (context) => {
    const { stored } = editableResult(context, area)
    results.put(attach(stored, [await readBody(context, attachment)], randomUUID))
    return context.body(null, 204)
  })

  return routes
}

export const routes = createRoutes()

for (const area of [ofClients, ownTraining, ofClient]) {
  routes.route(area.prefix, resultRoutes(area))
}
routes.post('/workout-results/by-trainer', (context) =>
  create(context, ofClients, (write) => write),
)
