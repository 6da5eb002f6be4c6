/*
 * API tests, without a page, of what a trainer is told about the whole practice: the workout feed
 * and the analytics. Expected values are mostly worked out from other endpoints or from an earlier
 * reading of the same one, so they hold for whatever the seeds contain. The second test changes a
 * client step by step and reads the analytics after each step, so the order of its calls matters.
 */
import { expect } from '@playwright/test'

import type { AnalyticsSummary } from '@/domain/analytics'
import type { Checkin } from '@/domain/checkin'
import type { ProgramListItem } from '@/domain/program'
import type { WorkoutDaySummary } from '@/domain/workout'
import type { WorkoutFeed } from '@/domain/workoutFeed'

import { findClient, readBody } from './support/answers'
import { recordToday } from './support/recordToday'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { uploadFile } from './support/uploadFile'

const readAnalytics = (trainer: Session) => readBody<AnalyticsSummary>(trainer.get('analytics'))
/**
 * Unwraps the sessions, so that callers can compare feeds of different spans, such as 30 and 3
 * days.
 */
const readFeed = async (trainer: Session, days: number) =>
  (await readBody<WorkoutFeed>(trainer.get(`workout-feed?days=${days}`))).sessions

test('the feed tells the sessions of all clients as their days do', async ({ signIn, request }) => {
  const trainer = await signIn('trainer')
  const { program, day } = await recordToday(request)
  const sessions = await readFeed(trainer, 30)
  const dates = sessions.map(({ recordedDate }) => recordedDate)
  // The newest date must come first. Only the date strings are compared, so sessions of the same
  // day may stand in either order.
  expect(dates).toEqual(dates.toSorted().toReversed())
  expect(new Set(dates).size).toBeGreaterThan(20)
  expect(sessions.length).toBeGreaterThan((await readFeed(trainer, 3)).length)
  expect(sessions.some(({ clientName }) => clientName === 'Алексей Примеров')).toBe(true)
  expect(sessions.some(({ clientName }) => clientName === 'Илья Савельев')).toBe(false)

  // As the newest sessions come first, find returns the latest one of this training day, which is
  // the workout that was just recorded.
  const session = sessions.find(({ trainingDayId }) => trainingDayId === day.id)
  const { id: programId, clientId } = program
  expect(session).toMatchObject({ programId, clientId, trainingDayName: day.name })
  // The fallback only satisfies the type: a missing session has already failed the expectation
  // above.
  const date = session?.recordedDate ?? ''
  const place = new URLSearchParams({ programId, trainingDayId: day.id, date })
  const summary = await readBody<WorkoutDaySummary>(
    trainer.get(`workout-results/day-summary?${place}`),
  )
  // The feed must agree with the summary of that single day, which comes from another endpoint.
  const { totalExercises, completedExercises, totalVolume } = summary
  expect(session).toMatchObject({ totalExercises, completedExercises, totalVolume })

  // Whatever the date, the seeds contain a workout for each state that the feed can show.
  const shows: ((session: (typeof sessions)[number]) => unknown)[] = [
    ({ hasDeload, deloadReasonId }) => hasDeload && deloadReasonId,
    ({ substitutedCount }) => substitutedCount,
    ({ exercises }) => exercises.some(({ attachmentCount }) => attachmentCount),
    ({ skippedCount, doneCount }) => skippedCount > 0 && doneCount === 0,
    ({ partialCount }) => partialCount,
    ({ avatarUrl }) => avatarUrl === null,
  ]
  // Comparing lists of booleans makes a failure show the position of the missing state, where a
  // single boolean would hide it.
  expect(shows.map((isShown) => sessions.some(isShown))).toEqual(shows.map(() => true))
})

test('the figures of the practice follow what becomes of clients', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const before = await readAnalytics(trainer)
  // The expected average is worked out from this one page, so all active programs have to fit into
  // its 100 entries.
  const { items } = await readBody<{ items: ProgramListItem[] }>(
    trainer.get('programs/list?status=active&pageSize=100'),
  )
  const demoId = await findClient(trainer, { searchTerm: 'Примеров' })
  // Personal programs and those of the demo client don't count in the figures of the practice.
  const ofClients = items.filter(({ isPersonal, clientId }) => !isPersonal && clientId !== demoId)
  const rates = ofClients.map(({ completionRatePercentage }) => completionRatePercentage)
  expect(before.trainingCompliance.activeProgramCount).toBe(rates.length)
  // toBeCloseTo allows a difference below 0.005, which covers rounding. For example, rates of 50,
  // 75 and 100 give 225 / 3 = 75. An empty list would give NaN, so the seeds need at least one
  // such program.
  expect(before.trainingCompliance.avgCompletionRate).toBeCloseTo(
    rates.reduce((sum, rate) => sum + rate, 0) / rates.length,
  )

  const annaId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const checkIns = await readBody<Checkin[]>(trainer.get(`check-ins?clientId=${annaId}`))
  // The client needs a pending check-in in the seeds, otherwise the path below would contain
  // "undefined".
  const open = checkIns.find(({ status }) => status === 'pending')
  await trainer.post(`check-ins/${open?.id}/submit`, {
    weight: 61.1,
    photos: [{ url: await uploadFile(trainer, 'checkin-photo', annaId), poseId: 2 }],
  })
  const reported = await readAnalytics(trainer)
  // Measured against the earlier reading, so the number of check-ins in the seeds doesn't matter.
  expect(reported.checkInCompliance.completedCheckIns).toBe(
    before.checkInCompliance.completedCheckIns + 1,
  )

  // Archiving comes last, so that the check-in was counted while the client was still active. It
  // takes away one active client and one active program but leaves the retention as it was, which
  // means that this client must have exactly one program among those listed above.
  await trainer.post(`clients/${annaId}/archive`)
  const archived = await readAnalytics(trainer)
  expect(archived.retention).toEqual(before.retention)
  expect(archived.engagement.activeClients).toBe(before.engagement.activeClients - 1)
  expect(archived.trainingCompliance.activeProgramCount).toBe(rates.length - 1)
})

test('trainers who have just begun have figures for what there is', async ({ signIn }) => {
  const { retention } = await readAnalytics(await signIn('trainer2'))
  // With nobody in the 90-day cohort the rate is null, not 0, which would read as everybody having
  // left.
  expect(retention).toMatchObject({ retention90: null, cohort90Size: 0 })
  expect(retention.cohort60Size).toBeGreaterThan(0)

  const newcomer = await signIn('new')
  // The account has to register itself as a trainer before its analytics are read.
  await newcomer.post('trainers/register-self')
  const { engagement, trainingCompliance, checkInCompliance } = await readAnalytics(newcomer)
  // Counts are 0 where there is nothing, but averages and percentages are null because there is
  // nothing to divide by.
  expect(engagement).toEqual({ totalWorkoutDays: 0, avgWorkoutsPerWeek: null, activeClients: 0 })
  expect(trainingCompliance).toEqual({ avgCompletionRate: null, activeProgramCount: 0 })
  expect(checkInCompliance).toMatchObject({ totalCheckIns: 0, compliancePercent: null })
})
