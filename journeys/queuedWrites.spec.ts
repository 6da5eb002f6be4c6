/*
 * Checks over the API what becomes of writes that arrive late, twice or out of order, as from a
 * device that was without a connection, and which writes are refused. `findEntry` picks an
 * exercise from a client's program that suits the test and returns the ids a write needs; the
 * tests spread these and vary the rest. Capture times inside the writes, not the moment of
 * sending, tell which content is newer. After writing, the tests mostly read the result back, as a
 * status alone doesn't show what was stored.
 */
import { expect } from '@playwright/test'

import type { Client, ClientDraft } from '@/domain/client'
import type { Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'
import type { AssignedProgram, ProgramDayEntry, ProgramSummary } from '@/domain/program'
import { emptySet, type WorkoutResult } from '@/domain/workout'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { uploadFile } from './support/uploadFile'

/**
 * A fixed day in the past, by which the tests pick their own results out of others that the
 * program may hold.
 */
const recordedDate = '2021-03-01'
/**
 * `minute` needs two digits: 10 gives 10:10, while 5 would give 10:5, which is no valid time.
 */
const at = (minute: number): string => `2021-03-01T10:${minute}:00.000Z`
/**
 * Numbers the sets from 1, so `setsOf(8, 6)` is set 1 with 8 repetitions and set 2 with 6.
 */
const setsOf = (...reps: number[]) => reps.map((reps, index) => ({ ...emptySet(index + 1), reps }))

/** An exercise as it is described in the result that it was done for. */
function snapshotOf(exercise: Exercise | SystemExercise | undefined) {
  // A list without exercises would otherwise lead to a write without one, and the test would be
  // refused for the wrong reason.
  if (!exercise) throw new Error('There is no such exercise')
  const { id: exerciseId, name: exerciseName, exerciseTypeId, exerciseTypeName } = exercise
  const { muscleGroups, equipmentTypeId, equipmentTypeName, description } = exercise
  const type = { exerciseTypeId, exerciseTypeName, equipmentTypeId, equipmentTypeName }
  // Sent as null whatever videos the exercise has.
  const video = { videoUrl: null, videoKey: null }
  return { exerciseId, exerciseName, ...type, muscleGroups, description, ...video }
}

/**
 * Looks through the client's first program and takes the first matching exercise in the order of
 * its days. It needs the trainer's session even if a client writes afterwards.
 */
async function findEntry(trainer: Session, matches: (entry: ProgramDayEntry) => boolean) {
  const clientId = await findClient(trainer, { searchTerm: 'Анна Ковалёва' })
  const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  const program = await readBody<AssignedProgram>(trainer.get(`programs/${programs[0]?.id}`))
  // Each match is paired with the id of its day, because a write has to name both.
  const found = program.trainingDays.flatMap(({ id, exercises }) =>
    exercises.filter(matches).map((entry) => ({ entry, trainingDayId: id })),
  )[0]
  if (!found) throw new Error('The program has no such exercise')
  const { entry, trainingDayId } = found
  const ids = { programId: program.id, trainingDayId, exerciseEntryId: entry.id }
  // As it stands, `write` is enough to skip an exercise or to complete it as prescribed. A
  // recorded result adds `status` and `sets`.
  return { entry, write: { ...ids, recordedDate, isDeload: false, deloadReasonId: null } }
}

/**
 * An entry without a list of substitutions counts like one with an empty list.
 */
const hasAlternative = ({ allowedSubstitutions = [] }: ProgramDayEntry): boolean =>
  allowedSubstitutions.length > 0

test('a result is stored once, and the newest content of its writer wins', async ({ signIn }) => {
  const client = await signIn('client')
  const { entry, write } = await findEntry(await signIn('trainer'), hasAlternative)
  const { programId, trainingDayId } = write
  const readResult = async (): Promise<WorkoutResult | undefined> => {
    const query = new URLSearchParams({ programId, trainingDayId })
    const results = await readBody<WorkoutResult[]>(
      client.get(`my/workout-results/day-results?${query}`),
    )
    const ofDate = results.filter((result) => result.recordedDate === recordedDate)
    // Checked at each reading, so a second result for the day would fail the test at the next step
    // that looks.
    expect(ofDate).toHaveLength(1)
    return ofDate[0]
  }

  // Uploaded first, because the record refers to the file by its key.
  const storageKey = await uploadFile(client, 'workout-video')
  const video = { storageKey, contentType: 'video/mp4', fileSize: 9 }
  const record = {
    ...write,
    status: 1,
    sets: setsOf(8, 6),
    clientCapturedAtUtc: at(10),
    clientOperationId: 'queued',
    attachmentKeys: [video],
  }
  const id = await readBody<string>(client.post('my/workout-results', record))
  // The result exists already, so each way of creating one for the same exercise and day must be
  // refused with the same code, including the very same record.
  for (const [path, body] of [
    ['', record],
    ['/skip', write],
    ['/complete-from-prescription', write],
  ] as const) {
    const repeated = await client.post(`my/workout-results${path}`, body)
    expect([repeated.status(), (await repeated.json()).error_code]).toEqual([
      409,
      'WorkoutResults.AlreadyExists',
    ])
  }
  // The video came along with the record. Adding it again is accepted, but there must still be one
  // attachment.
  expect(await statusOf(client.post(`my/workout-results/${id}/attachments`, video))).toBe(204)
  expect((await readResult())?.attachments).toHaveLength(1)

  const alternative = entry.allowedSubstitutions?.[0]
  // Captured at 10:20 against the record's 10:10, so it wins. With the alternative named, the
  // result also turns into a substituted one.
  const later = {
    sets: setsOf(12),
    allowedSubstitutionId: alternative?.id,
    substitutionReason: 'Занята стойка',
    clientCapturedAtUtc: at(20),
  }
  const correction = { resultId: id, recordedDate, note: '' }
  const change = (changes: object) =>
    statusOf(client.put(`my/workout-results/${id}`, { ...correction, ...changes }))
  expect(await change(later)).toBe(204)
  expect(await readResult()).toMatchObject({
    status: 'Substituted',
    sets: [{ reps: 12 }],
    performedExercise: { exerciseId: alternative?.exerciseId },
  })
  // Captured at 10:15, before the stored 10:20, and therefore refused although it is sent later.
  // The next line has the stored time and content again, which counts as a repetition.
  expect(await change({ ...later, sets: setsOf(1), clientCapturedAtUtc: at(15) })).toBe(409)
  expect(await change(later), 'the same content again').toBe(204)

  // Carries the time that is stored already, 10:20, so the time can't decide. The edit is
  // accepted, one by another operation at the same time is refused, and the first operation may go
  // on correcting itself.
  const seen = { clientCapturedAtUtc: at(20), clientOperationId: 'edit' }
  // Null takes the alternative back: the result is an ordinary completed one again, with no
  // exercise performed in place of the planned one.
  expect(await change({ ...seen, sets: setsOf(13), allowedSubstitutionId: null })).toBe(204)
  expect(await readResult()).toMatchObject({ status: 'Completed', performedExercise: null })
  expect(await change({ ...seen, clientOperationId: 'another', sets: setsOf(1) })).toBe(409)
  expect(await change({ ...seen, sets: setsOf(14) }), 'its own correction').toBe(204)
  expect((await readResult())?.sets).toMatchObject([{ reps: 14 }])
})

test('a correction that is sent again is none, also when a record was broken meanwhile', async ({
  signIn,
}) => {
  const client = await signIn('client')
  const { write } = await findEntry(await signIn('trainer'), hasAlternative)
  // Each record is one set with one repetition, so that the weight alone makes it a best result or
  // not.
  const record = (recordedDate: string, weight: number) =>
    readBody<string>(
      client.post('my/workout-results', {
        ...write,
        recordedDate,
        status: 1,
        sets: [{ ...emptySet(1), weight, reps: 1 }],
        clientCapturedAtUtc: at(10),
      }),
    )
  await record('2021-02-01', 40)
  // With 50 against the earlier 40 this is a best result, and the correction to 55 keeps it one.
  const id = await record('2021-03-01', 50)
  const correct = (weight: number, clientCapturedAtUtc: string) => {
    const sets = [{ ...emptySet(1), weight, reps: 1 }]
    const correction = { resultId: id, recordedDate, sets, note: '', clientCapturedAtUtc }
    return statusOf(client.put(`my/workout-results/${id}`, correction))
  }
  expect(await correct(55, at(20))).toBe(204)
  // Dated between the two but sent after the correction. 60 beats 55, so the correction would be
  // judged differently now; sent again, it must still be accepted.
  await record('2021-02-08', 60)
  expect(await correct(55, at(20)), 'its answer was lost').toBe(204)
  // Other content with the capture time that is stored, 10:20. No operation is named here, and it
  // is accepted.
  expect(await correct(57.5, at(20)), 'by whoever has seen the first correction').toBe(204)
})

test('a trainer records for their clients and for nobody else', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  // More than one set is prescribed, so a completion that stored just a single set would be
  // noticed below.
  const { entry, write } = await findEntry(trainer, ({ prescription }) => prescription.sets > 1)
  const { programId, trainingDayId } = write
  const complete = (session: Session, area: string) =>
    session.post(`${area}workout-results/complete-from-prescription`, write)
  // The three refused attempts come first. Had one of them stored the result, the trainer's own
  // call would find it already there and not answer 201.
  expect(await statusOf(complete(await signIn('trainer2'), ''))).toBe(404)
  expect(await statusOf(complete(await signIn('client2'), 'my/'))).toBe(404)
  expect(await statusOf(complete(trainer, 'my-training/'))).toBe(404)
  expect(await statusOf(complete(trainer, ''))).toBe(201)
  // Takes the next day, since the exercise has its result for the first one already.
  const skipped = { ...write, recordedDate: '2021-03-02' }
  expect(await statusOf(trainer.post('workout-results/skip', skipped))).toBe(201)

  const results = await readBody<WorkoutResult[]>(
    trainer.get(`programs/${programId}/days/${trainingDayId}/results`),
  )
  expect(results.filter((result) => result.recordedDate.startsWith('2021'))).toMatchObject([
    { status: 'Completed', sets: { length: entry.prescription.sets } },
    { status: 'Skipped', sets: [] },
  ])
})

test('a result that could not have happened is refused', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  const { entry, write } = await findEntry(trainer, hasAlternative)
  // An exercise of the second trainer, which the client of the first must not be able to name.
  const foreign = (
    await readBody<ExercisePage<Exercise>>((await signIn('trainer2')).get('exercises'))
  ).items[0]
  // Valid as it stands. Each refusal below changes only what its name says, so the status can be
  // put down to that change.
  const record = { ...write, status: 1, sets: setsOf(8) }
  const [set] = record.sets
  const reason = { substitutionReason: 'Занята стойка' }
  const alternative = { allowedSubstitutionId: entry.allowedSubstitutions?.[0]?.id }
  // This zone is 14 hours ahead of UTC and among the first to begin a day: at noon UTC it is 02:00
  // of the next day there. So 0 gives the latest day that has begun anywhere, and 1 a day that has
  // begun nowhere. The locale `sv` writes it as year-month-day, the form the API takes.
  const dayInTheEast = (daysAhead: number) =>
    new Date(Date.now() + daysAhead * 86_400_000).toLocaleDateString('sv', {
      timeZone: 'Pacific/Kiritimati',
    })
  // Content that is wrong in itself gives 400, while a reference to something that isn't there for
  // this client gives 404. A reason made of spaces counts as none.
  const refusals = [
    ['a day that no calendar has', { recordedDate: '2021-02-30' }, 400],
    ['a day that is still to come everywhere', { recordedDate: dayInTheEast(1) }, 400],
    ['half a repetition', { sets: [{ ...set, reps: 7.5 }] }, 400],
    ['a weight below zero', { sets: [{ ...set, weight: -1 }] }, 400],
    ['one set twice', { sets: [set, set] }, 400],
    ['a run in place of repetitions', { sets: [{ ...emptySet(1), distanceMeters: 900 }] }, 400],
    ['a day of another program', { trainingDayId: 'other' }, 404],
    ['an alternative of another exercise', { ...reason, allowedSubstitutionId: 'other' }, 404],
    ['an alternative without a reason', { ...alternative, substitutionReason: ' ' }, 400],
    ['another trainer’s exercise', { ...reason, performedExercise: snapshotOf(foreign) }, 404],
  ] as const
  for (const [name, changes, status] of refusals) {
    const refusal = client.post('my/workout-results', { ...record, ...changes })
    expect(await statusOf(refusal), name).toBe(status)
  }
  // Often tomorrow by UTC, yet accepted, because the client may be where that day has begun. It
  // also shows that the unchanged record isn't refused for a reason of its own.
  const ofTraveller = { ...record, recordedDate: dayInTheEast(0) }
  expect(await statusOf(client.post('my/workout-results', ofTraveller))).toBe(201)
})

test('a client chooses freely only where the trainer has allowed it', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  // Asks for exercises of type 1 because the entry they replace further down is of that type too.
  const { items } = await readBody<ExercisePage<SystemExercise>>(
    trainer.get('system-exercises?exerciseTypeId=1'),
  )
  const choice = {
    performedExercise: snapshotOf(items[0]),
    substitutionReason: 'Занята стойка',
  }
  // Gives 201 or the error code, so that refusals with different reasons can be told apart.
  const codeOf = async (write: object) => {
    const answer = await client.post('my/workout-results', {
      ...write,
      ...choice,
      status: 1,
      sets: setsOf(8),
    })
    return answer.status() === 201 ? 201 : (await answer.json()).error_code
  }
  const withAlternative = await findEntry(trainer, hasAlternative)
  // Where the trainer has approved alternatives, a free choice is refused with a code of its own,
  // before the program's policy is touched.
  expect(await codeOf(withAlternative.write)).toBe('WorkoutResults.ApprovedSubstitutionsAvailable')

  const { write } = await findEntry(
    trainer,
    (entry) => !hasAlternative(entry) && entry.exerciseTypeId === 1,
  )
  const allow = async (allowClientAdHocSubstitutions: boolean) => {
    const path = `programs/${write.programId}`
    // Read anew for each change, so that the second isn't sent with a version from before the
    // first.
    const { concurrencyVersion } = await readBody<AssignedProgram>(trainer.get(path))
    const policy = { allowClientAdHocSubstitutions, concurrencyVersion }
    await trainer.put(`${path}/client-substitution-policy`, policy)
  }
  await allow(false)
  expect(await codeOf(write)).toBe('WorkoutResults.ClientAdHocSubstitutionsDisabled')
  // The same write as before is now accepted, which also shows that the refused one left no result
  // behind.
  await allow(true)
  expect(await codeOf(write)).toBe(201)
})

test('a workout arrives and is corrected when its exercise has left the program', async ({
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  const { entry, write } = await findEntry(trainer, hasAlternative)
  const { programId, trainingDayId, exerciseEntryId } = write
  // Recorded while the exercise is still in the program; it leaves it before the correction
  // arrives.
  const id = await readBody<string>(
    client.post('my/workout-results', { ...write, status: 1, sets: setsOf(8) }),
  )
  const day = `programs/${programId}/days/${trainingDayId}`
  expect(await statusOf(trainer.delete(`${day}/exercises/${exerciseEntryId}`))).toBe(204)
  const correction = {
    resultId: id,
    recordedDate,
    sets: setsOf(9),
    note: 'Было девять',
    clientCapturedAtUtc: new Date().toISOString(),
  }
  expect(await statusOf(client.put(`my/workout-results/${id}`, correction))).toBe(204)
  // A new result, for another day, that names the entry already removed. It must be kept all the
  // same, as the workout was done.
  const late = { ...write, recordedDate: '2021-03-02', status: 1, sets: setsOf(7) }
  expect(await statusOf(client.post('my/workout-results', late))).toBe(201)
  const results = await readBody<WorkoutResult[]>(trainer.get(`${day}/results`))
  expect(results.filter(({ recordedDate }) => recordedDate.startsWith('2021'))).toMatchObject([
    { id, status: 'Completed', sets: [{ reps: 9 }], note: 'Было девять' },
    {
      status: 'Completed',
      sets: [{ reps: 7 }],
      performedExercise: { exerciseName: entry.exerciseName },
    },
  ])
})

test('writes of an intro draft can come again', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { items } = await readBody<{ items: { id: string }[] }>(trainer.get('system-exercises'))
  // The ids of draft and entry are set by the sender, so a write that comes again names the same
  // things and doesn't create more.
  const id = '7e0f4c0e-1111-4abc-9def-000000000001'
  const entryId = '7e0f4c0e-1111-4abc-9def-000000000002'
  const exercises = `client-drafts/${id}/intro/exercises`
  // Functions and not promises, so that each call sends a new request. Their order matters in the
  // first round: the draft, its exercise, then the completion.
  const writes = [
    () => trainer.post('client-drafts', { id, firstName: ' Олег ', lastName: null }),
    () => trainer.post(exercises, { entryId, source: 'system', exerciseId: items[0]?.id }),
    () => trainer.post(`client-drafts/${id}/intro/complete`, {}),
  ]
  // The second round meets a draft that is already complete, so even adding the exercise is
  // repeated after the completion and must not fail.
  for (const write of [...writes, ...writes]) expect(await statusOf(write())).toBeLessThan(300)
  // Two removals at once of an entry that isn't there are both answered like a successful one.
  const removals = [trainer.delete(`${exercises}/gone`), trainer.delete(`${exercises}/gone`)]
  expect(await Promise.all(removals.map(statusOf))).toEqual([204, 204])
  expect(await readBody<ClientDraft>(trainer.get(`client-drafts/${id}`))).toMatchObject({
    fullName: 'Олег',
    statusName: 'Завершена',
    introProtocol: { entries: [{ id: entryId, order: 1 }] },
  })
  expect(await statusOf((await signIn('trainer2')).get(`client-drafts/${id}`))).toBe(404)

  const convert = () => trainer.post(`client-drafts/${id}/convert-to-client`, {})
  const clientId = await readBody<string>(convert())
  // Converting again returns the client of the first time and makes no second one.
  expect(await readBody<string>(convert())).toBe(clientId)
  expect(await readBody<Client>(trainer.get(`clients/${clientId}`))).toMatchObject({
    fullName: 'Олег',
    statusId: 1,
    introProtocol: { entries: [{ id: entryId }] },
  })
  // After the conversion the protocol belongs to the client, and the draft's exercises can no
  // longer be removed.
  expect(await statusOf(trainer.delete(`${exercises}/${entryId}`))).toBe(409)
})

test('an announcement is offered until it was read', async ({ signIn }) => {
  const client = await signIn('client2')
  const attemptId = '7e0f4c0e-1111-4abc-9def-000000000003'
  // 204 means that nothing is offered and has no body to parse, so it becomes null.
  const claim = async () => {
    const answer = await client.post('in-app-announcements/claim?platform=android', { attemptId })
    return answer.status() === 204 ? null : answer.json()
  }
  const first = await claim()
  expect(first).toMatchObject({ attemptId, images: [{ isDecorative: false }, {}] })
  const complete = (completionKind: string) =>
    statusOf(
      client.post(`in-app-announcements/${first.id}/complete`, { attemptId, completionKind }),
    )
  // An interrupted showing doesn't count as read: the next claim gives the same announcement.
  expect(await complete('interrupted')).toBe(204)
  expect((await claim()).id).toBe(first.id)
  // Closing it does count, and reporting that twice is accepted.
  expect([await complete('escape'), await complete('escape')]).toEqual([204, 204])
  // A different announcement must follow here; with none left, reading `id` of null would fail the
  // test.
  expect((await claim()).id).not.toBe(first.id)
})
