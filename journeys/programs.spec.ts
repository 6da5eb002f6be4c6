/*
 * Checks the program endpoints over HTTP, without a page. Sessions from the `signIn` fixture
 * create, change and delete programs, and the outcome is mostly judged by reading the program or a
 * list back through the small typed readers at the top. Clients are found by search term and
 * programs are often taken by their position in the answer, so the tests depend on prepared data
 * and on the order in which the service returns it. Steps within a test build on one another: a
 * status code is often checked because the next request relies on that change.
 */
import { expect } from '@playwright/test'

import type {
  AssignedProgram,
  ProgramListItem,
  ProgramSummary,
  TemplateSummary,
} from '@/domain/program'
import type { Page } from '@/domain/programRequests'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'

const programsOf = (trainer: Session, clientId: string): Promise<ProgramSummary[]> =>
  readBody(trainer.get(`programs?clientId=${clientId}`))

const readProgram = (trainer: Session, id: string): Promise<AssignedProgram> =>
  readBody(trainer.get(`programs/${id}`))

const listPrograms = (trainer: Session, query: string): Promise<Page<ProgramListItem>> =>
  readBody(trainer.get(`programs/${query}`))

/**
 * Spread into the creating requests so that the expected end date can be worked out once: four
 * weeks from 2030-01-07 end on 2030-02-03.
 */
const period = { startDate: '2030-01-07', weeks: 4 }

/**
 * Flattens the loads by day and then by exercise, keeping null for an entry without a load. The
 * fixed order lets two programs be compared with a plain `toEqual`.
 */
const loadsOf = ({ trainingDays }: AssignedProgram) =>
  trainingDays.flatMap(({ exercises }) => exercises.map(({ prescription }) => prescription.weight))

test('every way to a new program gives a draft, with loads only for the same client', async ({
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const anna = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const clientId = await findClient(trainer, { searchTerm: 'Орлов' })
  const [active] = await programsOf(trainer, anna)
  const source = await readProgram(trainer, active?.id ?? '')
  expect(source.status).toBe('Active')
  // The source must carry at least one load. Otherwise the check that a copy for another client
  // has none would pass without proving anything.
  expect(loadsOf(source).some((weight) => weight !== null)).toBe(true)
  const [template] = (await readBody<Page<TemplateSummary>>(trainer.get('templates'))).items

  // The order matters, because the results are picked out by position below: from scratch, from a
  // template, a copy, a new mesocycle. The first three go to the second client, while the last
  // names no client and stays with the client of the source.
  const ids = [
    await readBody<string>(
      trainer.post('programs/from-scratch', { clientId, name: 'С нуля', splitId: 5, ...period }),
    ),
    await readBody<string>(
      trainer.post('programs/from-template', { clientId, templateId: template?.id, ...period }),
    ),
    await readBody<string>(
      trainer.post('programs/copy-from-program', {
        sourceProgramId: source.id,
        targetClientId: clientId,
        name: 'Как у Анны',
        ...period,
      }),
    ),
    await readBody<string>(trainer.post(`programs/${source.id}/new-mesocycle`, period)),
  ]
  // `Promise.all` keeps the order of `ids`, so the programs can be read at the same time and still
  // be matched by position.
  const created = await Promise.all(ids.map((id) => readProgram(trainer, id)))
  // The end date is the last day that belongs to the program: 4 × 7 = 28 days counted from 7
  // January, so 27 days later, 3 February.
  expect(created.map(({ status, duration }) => [status, duration.endDate])).toEqual(
    ids.map(() => ['Draft', '2030-02-03']),
  )
  const [, , copy, next] = created
  expect(copy && loadsOf(copy).every((weight) => weight === null)).toBe(true)
  // A new mesocycle is for the same client, so the loads carry over unchanged, in contrast to the
  // copy above.
  expect(next && loadsOf(next)).toEqual(loadsOf(source))
  expect(next?.clientId).toBe(anna)

  // `weeks` has to stand after the spread, or the 4 from `period` would overwrite the 53 that is
  // to be refused.
  const late = { clientId, name: 'Слишком долго', splitId: 1, ...period, weeks: 53 }
  expect(await statusOf(trainer.post('programs/from-scratch', late))).toBe(400)
})

test('a client follows one program at a time', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const [former, draft] = await programsOf(trainer, clientId)
  // Pins the order that the destructuring assumes. If it changed, the test would stop here instead
  // of activating the wrong program.
  expect([former?.status, draft?.status]).toEqual(['Active', 'Draft'])
  expect(await statusOf(trainer.post(`programs/${former?.id}/activate`))).toBe(409)
  expect(await statusOf(trainer.post(`programs/${draft?.id}/activate`))).toBe(204)
  // Looks the statuses up by id, since activation may change the order of the list. Activating the
  // draft is expected to complete the former program in the same request.
  const statuses = new Map(
    (await programsOf(trainer, clientId)).map(({ id, status }) => [id, status]),
  )
  expect([statuses.get(former?.id ?? ''), statuses.get(draft?.id ?? '')]).toEqual([
    'Completed',
    'Active',
  ])
  expect(await statusOf(trainer.delete(`programs/${draft?.id}`))).toBe(204)
  expect(await statusOf(trainer.get(`programs/${draft?.id}`))).toBe(404)
})

test('programs of all clients are listed by status and searched in the archive', async ({
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const first = await listPrograms(trainer, 'list?status=active&page=1&pageSize=12')
  const second = await listPrograms(trainer, 'list?status=active&page=2&pageSize=12')
  expect(first.items).toHaveLength(12)
  const ids = [...first.items, ...second.items].map(({ id }) => id)
  // A program that appeared on both pages would shrink the set. With 30 active programs the two
  // pages must give 24 different ids; with 17 they give 12 + 5 = 17.
  expect(new Set(ids).size).toBe(Math.min(24, first.totalCount))
  expect((await listPrograms(trainer, 'list?status=draft')).totalCount).toBeGreaterThan(0)

  const archive = await listPrograms(trainer, 'archive')
  const personal = await listPrograms(trainer, 'archive?isPersonal=true')
  const clients = await listPrograms(trainer, 'archive?isPersonal=false')
  expect(personal.items.every(({ isPersonal }) => isPersonal)).toBe(true)
  // The two filters must split the archive with nothing lost or counted twice.
  expect(personal.totalCount + clients.totalCount).toBe(archive.totalCount)
  const [some] = clients.items
  const { endDate = '', clientId = '' } = some ?? {}
  // Both bounds are the same day, so the program is found only if `from` and `to` include the day
  // itself. The check also needs this client to have no other archived program that ends on that
  // day.
  const query = `archive?clientId=${clientId}&from=${endDate}&to=${endDate}`
  expect((await listPrograms(trainer, query)).items).toEqual([some])
})

test('settings, comments and the policy of a program', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const [{ id } = { id: '' }] = await programsOf(trainer, clientId)
  // Taken before any change: the training days, the exercise entry and the concurrency version
  // used further down come from this snapshot.
  const before = await readProgram(trainer, id)

  const settings = { name: 'Сила', splitId: 2, clientFeedbackModeId: 2 }
  await trainer.put(`programs/${id}`, settings)
  const renamed = await readProgram(trainer, id)
  expect(renamed).toMatchObject({ name: 'Сила', split: 'Upper/Lower', clientFeedbackModeId: 2 })
  // Changing the split renames it but must leave the existing training days as they were.
  expect(renamed.trainingDays).toEqual(before.trainingDays)

  const mode = { scheduleModeId: 2, weekdaysByDayId: null }
  await trainer.put(`programs/${id}`, { ...settings, ...mode })
  // Reads the program anew at each call, so each check sees the effect of the latest `put`.
  const schedules = async () =>
    (await readProgram(trainer, id)).trainingDays.map((day) => [day.dayOfWeek, day.timesPerWeek])
  // In this mode the weekday is cleared and a number of times per week takes its place. The next
  // request goes the other way.
  expect(await schedules()).toEqual(before.trainingDays.map(() => [null, expect.any(Number)]))
  // Gives each day the weekday 0, a falsy value that must be stored as a weekday and not be taken
  // for a missing one.
  const weekdaysByDayId = Object.fromEntries(before.trainingDays.map((day) => [day.id, 0]))
  await trainer.put(`programs/${id}`, { ...settings, scheduleModeId: 1, weekdaysByDayId })
  expect(await schedules()).toEqual(before.trainingDays.map(() => [0, null]))

  const entryId = before.trainingDays[0]?.exercises[0]?.id ?? ''
  const readComments = async () =>
    (await readProgram(trainer, id)).trainerComments.filter(
      ({ exerciseEntryId }) => exerciseEntryId === entryId,
    )
  const comment = (text: string) =>
    trainer.post(`programs/${id}/exercises/${entryId}/comments`, { text })
  expect(await statusOf(comment('   '))).toBe(400)
  await comment('Следите за спиной')
  await comment(' Медленно вниз ')
  const [written, ...others] = await readComments()
  // The second comment takes the place of the first on the same exercise, and the spaces around
  // its text are trimmed.
  expect([written?.text, others]).toEqual(['Медленно вниз', []])
  await trainer.put(`programs/${id}/comments/${written?.id}`, { text: 'Ещё медленнее' })
  expect(await readComments()).toEqual([{ ...written, text: 'Ещё медленнее' }])
  await trainer.delete(`programs/${id}/comments/${written?.id}`)
  expect(await readComments()).toEqual([])

  const allow = (concurrencyVersion: number) =>
    trainer.put(`programs/${id}/client-substitution-policy`, {
      allowClientAdHocSubstitutions: true,
      concurrencyVersion,
    })
  // The version comes from the snapshot, yet it is still accepted after the settings and comments
  // were written, so those writes have not made it stale. This request raises it, and sending the
  // old version again gives 409.
  expect(await statusOf(allow(before.concurrencyVersion))).toBe(204)
  expect(await statusOf(allow(before.concurrencyVersion))).toBe(409)
  const allowed = await readProgram(trainer, id)
  expect(allowed.allowClientAdHocSubstitutions).toBe(true)
  expect(allowed.concurrencyVersion).toBeGreaterThan(before.concurrencyVersion)
})

test('the launch has what a workout with each client needs', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { clients } = await readBody<WorkoutLaunch>(trainer.get('workout-launch'))
  const active = await listPrograms(trainer, 'list?status=active&pageSize=100')
  const followed = active.items.filter(({ isPersonal }) => !isPersonal)
  // Both sides are sorted because only the set of programs counts. The large page size is there to
  // get the active programs in one answer.
  expect(clients.map(({ program }) => program.id).sort()).toEqual(
    followed.map(({ id }) => id).sort(),
  )
  const anna = clients.find(({ clientName }) => clientName === 'Анна Ковалёва')
  const next = anna?.program.trainingDays.filter(({ isNext }) => isNext)
  // Comparing whole lists also proves that exactly one day is marked as next.
  expect(next?.map(({ id }) => id)).toEqual([anna?.nextDayId])

  const day = anna?.resultsByDay.find(({ results }) => results.length > 0)
  const path = `programs/${anna?.program.id}`
  expect(await readBody(trainer.get(`${path}/days/${day?.dayId}/results`))).toEqual(day?.results)

  // Holds just the day and the date, which identify a deload here; the same object later becomes
  // the query string of the completing request. The old date keeps these records apart from others
  // in the filter below.
  const deload = { trainingDayId: day?.dayId ?? '', recordedDate: '2021-03-01' }
  const readDeloads = async () =>
    (await readProgram(trainer, anna?.program.id ?? '')).workoutDeloads?.filter(
      ({ recordedDate }) => recordedDate === deload.recordedDate,
    )
  await trainer.post(`${path}/deload`, { ...deload, reasonId: 1 })
  await trainer.post(`${path}/deload`, { ...deload, reasonId: 3 })
  // The second post for the same day and date replaces the reason, 1 becoming 3, and adds no
  // second record.
  expect(await readDeloads()).toEqual([{ ...deload, reasonId: 3 }])
  await trainer.post(`${path}/deload/complete?${new URLSearchParams(deload)}`)
  expect(await readDeloads()).toEqual([])
})

test('programs are the business of the client’s trainer alone, and the demo stays as it is', async ({
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const demoId = await findClient(trainer, { searchTerm: 'Примеров' })
  const [demo] = await programsOf(trainer, demoId)
  // Both requests are already under way when the array is built; the loop below merely awaits
  // their answers in turn.
  const refusals = [
    trainer.delete(`programs/${demo?.id}`),
    trainer.post('programs/from-scratch', {
      clientId: demoId,
      name: 'Демо',
      splitId: 1,
      ...period,
    }),
  ]
  for (const refusal of refusals) {
    expect(await (await refusal).json()).toMatchObject({ error_code: 'Demo.ReadOnly' })
  }
  const template = { templateName: 'Из демо' }
  // Saving a template only reads the demo program, so it is allowed where deleting and creating
  // are refused.
  expect(await statusOf(trainer.post(`programs/${demo?.id}/save-as-template`, template))).toBe(201)

  const otherTrainer = await signIn('trainer2')
  expect(await statusOf(otherTrainer.get(`programs?clientId=${demoId}`))).toBe(404)
  // Another trainer gets 404, as for a program that does not exist, while a client is refused by
  // role with 403.
  expect(await statusOf(otherTrainer.get(`programs/${demo?.id}`))).toBe(404)
  expect(await statusOf((await signIn('client')).get(`programs/${demo?.id}`))).toBe(403)
})
