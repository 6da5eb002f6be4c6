/*
 * Runs the service as a process of its own and stops and restarts it, to see that data and
 * sign-ins outlast a kill, a mistaken second start and the passing of days. Each test gets a
 * service from startService, speaks to it through sessions bound to service.origin, and stops it
 * in a finally block, so that a failed expectation leaves no process running. The optional second
 * argument of restart is the number of days that pass meanwhile.
 */
import { spawnSync } from 'node:child_process'

import type { ExercisePage, SystemExercise } from '@/domain/exercise'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { BodyWeightEntry, MeasurementsEntry, StrengthProgress } from '@/domain/progress'

import { readBody } from './support/answers'
import { expect, test } from './support/journey'
import { findFreePort, startService } from './support/ownService'
import { Session } from './support/session'

test('a killed service keeps what it answered, and who is signed in', async ({ request }) => {
  const service = await startService()
  try {
    const session = await Session.start(request, 'new@palvano.test', service.origin)
    const trainerId = await (await session.post('trainers/register-self')).json()
    // SIGKILL can't be caught, so the process has no chance to write anything on its way out.
    // Whatever it has answered must be stored by then.
    await service.restart('SIGKILL')

    expect(await (await session.get('auth/me')).json()).toMatchObject({ userId: trainerId })
    // A refresh after the kill shows that the sign-in itself was kept, not just the account.
    expect((await session.refresh()).status()).toBe(200)
  } finally {
    await service.stop()
  }
})

test('a second start by mistake says why it ends, and takes nothing from the first', async ({
  request,
}) => {
  const service = await startService()
  const { PORT, DATA_DIR } = service.env
  // With free ports the second start gets past the check of its port, so that the data folder is
  // what stops it.
  const otherPorts = {
    PORT: String(await findFreePort()),
    IDENTITY_PORT: String(await findFreePort()),
  }
  try {
    const session = await Session.start(request, 'new@palvano.test', service.origin)
    const trainerId = await (await session.post('trainers/register-self')).json()
    // The first start repeats the environment unchanged and fails on the port, the second fails on
    // the folder.
    for (const [env, reason] of [
      [{}, `^Port ${PORT} is in use.*\n$`],
      [otherPorts, `^The data folder ${DATA_DIR} is in use.*\n$`],
    ] as const) {
      // Waits for the process to end, which gives its exit status and whole error output at once.
      // The spread puts env last, so its ports replace those of the running service.
      const { status, stderr } = spawnSync(
        process.execPath,
        ['--import', 'tsx', 'service/main.ts'],
        { env: { ...service.env, ...env }, encoding: 'utf8' },
      )
      // The pattern spans the output from start to end, and a dot matches no line break, so the
      // reason has to be a single line without a stack trace.
      expect(stderr).toMatch(new RegExp(reason))
      expect(status).toBe(1)
    }

    // The first service must still stop and start normally and find its data after both failed
    // attempts.
    await service.restart('SIGTERM')
    expect(await (await session.get('auth/me')).json()).toMatchObject({ userId: trainerId })
  } finally {
    await service.stop()
  }
})

test('days pass while people work with the data', async ({ request, playwright }) => {
  const service = await startService()
  // Client and trainer are signed in side by side, and a request context holds one set of cookies,
  // so the trainer gets another.
  const context = await playwright.request.newContext()
  try {
    const client = await Session.start(request, 'client@palvano.test', service.origin)
    // The Swedish locale writes YYYY-MM-DD, the form of recordedDate, in which later days are also
    // greater as text.
    const today = new Date().toLocaleDateString('sv-SE', { timeZone: 'Europe/Moscow' })
    // Names the zone in which today was computed, so that client and service mean the same day
    // around midnight.
    const moscow = { 'X-Palvano-Time-Zone': 'Europe/Moscow' }
    const weighing = { weight: 99.9, recordedDate: today }
    expect((await client.post('my/body-weights', weighing, moscow)).status()).toBe(204)

    await service.restart('SIGTERM', 15)
    const trainer = await Session.start(context, 'trainer@palvano.test', service.origin)
    const { items } = await (await trainer.get('clients?searchTerm=Ковалёва')).json()
    const read = async (path: string) =>
      (await trainer.get(`${path}?clientId=${items[0].id}`)).json()
    const weights: BodyWeightEntry[] = await read('body-weights')
    // toMatchObject also compares the length of arrays, so today must have exactly one weighing,
    // the one entered by hand, with nothing added beside it.
    expect(weights.filter(({ recordedDate }) => recordedDate === today)).toMatchObject([weighing])
    // Compares dates as text. With no weighings the empty fallback is less than today, and the
    // check fails.
    expect((weights.at(-1)?.recordedDate ?? '') > today, 'weighings since then').toBe(true)
    const { dataPoints }: StrengthProgress = await read('strength-progress')
    expect((dataPoints.at(-1)?.date ?? '') > today, 'workouts since then').toBe(true)
  } finally {
    await context.dispose()
    await service.stop()
  }
})

test('days that pass invent nothing for people who record by themselves', async ({
  request,
  playwright,
}) => {
  const service = await startService()
  // Three more contexts beside request, one for each later sign-in, so that none of them replaces
  // the cookies of another. The defaults in the next line satisfy the type checker, as three
  // contexts are made.
  const contexts = await Promise.all([1, 2, 3].map(() => playwright.request.newContext()))
  const [second = request, third = request, fourth = request] = contexts
  const signIn = (name: string, context = request) =>
    Session.start(context, `${name}@palvano.test`, service.origin)
  // Counts from the real clock of the tests, which stands still while the service moves on: after
  // a restart by 2 days, dayAhead(2) is the service's today.
  const dayAhead = (days: number) =>
    new Date(Date.now() + days * 86_400_000).toLocaleDateString('sv')
  try {
    const newcomer = await signIn('new')
    await newcomer.post('trainers/register-self')
    const program = { name: 'Своя', splitId: 1, weeks: 8, startDate: dayAhead(0) }
    // Builds a program step by step, as later requests need the ids from earlier ones: the
    // program, its day, the clone of an exercise, and the entry that joins them. Activation comes
    // last.
    const programId = await readBody<string>(newcomer.post('my-training/from-scratch', program))
    const path = `my-training/${programId}`
    const day = { name: 'День 1', dayOfWeek: 1, timesPerWeek: null }
    const trainingDayId = await readBody<string>(newcomer.post(`${path}/days`, day))
    const { items } = await readBody<ExercisePage<SystemExercise>>(
      newcomer.get('system-exercises?exerciseTypeId=1'),
    )
    const exerciseId = await readBody<string>(
      newcomer.post(`system-exercises/${items[0]?.id}/clone`, {}),
    )
    const entry = { ...defaultPrescriptionForType(1), exerciseId, intensityTechniqueId: 0 }
    await readBody(newcomer.post(`${path}/days/${trainingDayId}/exercises`, entry))
    expect((await newcomer.put(`${path}/activate`)).status()).toBe(204)

    // The trainer measures herself every four weeks, two days from now for the next time.
    await service.restart('SIGTERM', 2)
    const entries = [{ measurementPointId: 2, value: 71 }]
    const measuring = { recordedDate: dayAhead(2), entries }
    const trainer = await signIn('trainer', second)
    const measurements = 'my-training/progress/measurements'
    expect((await trainer.post(measurements, measuring)).status()).toBe(204)

    await service.restart('SIGTERM', 15)
    const recorded = await readBody<MeasurementsEntry[]>(
      (await signIn('trainer', third)).get(measurements),
    )
    // That day must have a single record, with the value she entered herself, after more days have
    // passed.
    expect(recorded.filter(({ recordedDate }) => recordedDate === dayAhead(2))).toMatchObject([
      { entries: [{ value: 71 }] },
    ])
    const query = new URLSearchParams({ programId, trainingDayId })
    const results = (await signIn('new', fourth)).get(
      `my-training/workout-results/day-results?${query}`,
    )
    // The program was active all the while, but nobody recorded a workout, so the day must have no
    // results.
    expect(await readBody(results)).toEqual([])
  } finally {
    await Promise.all(contexts.map((context) => context.dispose()))
    await service.stop()
  }
})
