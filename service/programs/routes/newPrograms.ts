/*
 * Handles the requests that bring a program or template into being: from a template, from nothing,
 * as a copy, as a next mesocycle, or as a template saved from a program. The handlers validate the
 * body, check access to whatever client, program or template it names, let a function from
 * `assignments` build the row, then store it and answer 201 with the new id. Programs for clients
 * go through `routes`. Programs for the trainer's own training go through `selfRoutes`, carry a
 * null `clientId`, and are stored by `begin`, which first closes the trainer's earlier ones.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { ClientFeedbackMode, type TrainingSplit } from '@/domain/program'
import { ScheduleMode } from '@/domain/schedule'

import { createRoutes, readBody } from '../../api/http'
import { reachableClient } from '../../api/ownClient'
import { signedInTrainer } from '../../api/people'
import { assignTemplate, copyToClient, saveAsTemplate, startNextMesocycle } from '../assignments'
import type { ProgramRow } from '../plan'
import { programs, selfProgramsOf, templates } from '../programs'
import { editableProgram, ownProgram, ownTemplate } from './plans'
import { nameOf, period, splitId } from './schemas'

const ofClient = { clientId: z.string('Выберите клиента') }

const fromTemplate = z.strictObject({ ...period, templateId: z.string('Выберите шаблон') })

/**
 * Only this body may leave the length open: null weeks become 8, and a given number is kept.
 */
const forClient = fromTemplate.extend({
  ...ofClient,
  weeks: period.weeks.nullable().transform((weeks) => weeks ?? 8),
})

const fromScratch = z.strictObject({ ...period, name: nameOf('программы'), splitId })

const copy = z.strictObject({
  ...period,
  sourceProgramId: z.string('Выберите программу'),
  targetClientId: ofClient.clientId,
  name: nameOf('программы'),
})

/**
 * Called anew in each handler, so the timestamp is that of the request and not of the server's
 * start. `createId` is handed over as a function because one plan can need many ids.
 */
const creation = () => ({ createId: randomUUID, createdOnUtc: new Date().toISOString() })

/**
 * Has the shape `assignTemplate` expects of a template, so a program from scratch takes the same
 * path as one from a template, just with no training days.
 */
const emptyPlan = (trainerId: string, name: string, splitId: TrainingSplit) => ({
  trainerId,
  name,
  splitId,
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  scheduleModeId: ScheduleMode.Weekdays,
  trainingDays: [],
})

/** Creation of programs, which all start as drafts. */
export const routes = createRoutes()
export const selfRoutes = createRoutes()

routes.post('/from-template', async (context) => {
  // What remains after the ids are taken out is the start date and the weeks; this local `period`
  // hides the schema fields of the same name.
  const { templateId, clientId, ...period } = await readBody(context, forClient)
  const client = reachableClient(context, clientId)
  const template = ownTemplate(context, templateId)
  // The id is taken from the client that passed the check, not from the body.
  const program = assignTemplate(template, { ...creation(), ...period, clientId: client.id })
  return context.json(programs.put(program).id, 201)
})

routes.post('/from-scratch', async (context) => {
  const { clientId, name, splitId, ...period } = await readBody(
    context,
    fromScratch.extend(ofClient),
  )
  const client = reachableClient(context, clientId)
  const empty = emptyPlan(signedInTrainer(context).id, name, splitId)
  const program = assignTemplate(empty, { ...creation(), ...period, clientId: client.id })
  return context.json(programs.put(program).id, 201)
})

routes.post('/copy-from-program', async (context) => {
  const { sourceProgramId, targetClientId, name, ...period } = await readBody(context, copy)
  const client = reachableClient(context, targetClientId)
  const source = ownProgram(context, sourceProgramId)
  const program = copyToClient(source, name, { ...creation(), ...period, clientId: client.id })
  return context.json(programs.put(program).id, 201)
})

routes.post('/:id/new-mesocycle', async (context) => {
  // Starting the next mesocycle needs the right to edit the program, whereas copying it or saving
  // it as a template needs only `ownProgram`.
  const program = editableProgram(context, context.req.param('id'))
  const entered = await readBody(context, z.strictObject(period))
  const next = startNextMesocycle(program, { ...creation(), ...entered })
  return context.json(programs.put(next).id, 201)
})

routes.post('/:id/save-as-template', async (context) => {
  const program = ownProgram(context, context.req.param('id'))
  // A template's name may have 100 characters here, while the other names in this module may have
  // 200.
  const { templateName } = await readBody(
    context,
    z.strictObject({ templateName: nameOf('шаблона', 100) }),
  )
  return context.json(templates.put(saveAsTemplate(program, templateName, creation())).id, 201)
})

/** Saves a new program for the trainer's own training, and completes the former one. */
function begin(program: ProgramRow): string {
  // The earlier programs are closed before the new one is stored. In the opposite order the loop
  // could meet the new program too, which starts as a draft, and complete it at once.
  for (const { id, status } of selfProgramsOf(program.trainerId)) {
    if (status === 'Active' || status === 'Draft') programs.update(id, { status: 'Completed' })
  }
  return programs.put(program).id
}

selfRoutes.post('/from-template', async (context) => {
  const { templateId, ...period } = await readBody(context, fromTemplate)
  const template = ownTemplate(context, templateId)
  // A null `clientId` marks the program as the trainer's own; `selfProgram` relies on this to
  // recognise it.
  const program = assignTemplate(template, { ...creation(), ...period, clientId: null })
  return context.json(begin(program), 201)
})

selfRoutes.post('/from-scratch', async (context) => {
  const { name, splitId, ...period } = await readBody(context, fromScratch)
  const empty = emptyPlan(signedInTrainer(context).id, name, splitId)
  const program = assignTemplate(empty, { ...creation(), ...period, clientId: null })
  return context.json(begin(program), 201)
})
