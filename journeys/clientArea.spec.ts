/*
 * Checks the client's side of the API through plain requests, without opening a page: which
 * programs a client can read, how the counters react to marking news as read, and which side is
 * told of which action. Sessions come from the signIn fixture; readBody parses an answer, while
 * statusOf looks at its status. The last test works as a table: it collects its ids first, then
 * for each action clears the news of both sides, acts, and compares what is newly unread. Its rows
 * rely on data that must already exist for the client, such as a pending and a reviewed check-in
 * and a second program.
 */
import type { APIResponse } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'
import {
  NotificationType,
  type ClientNotificationCenter,
  type TrainerNotification,
} from '@/domain/notification'
import type { AssignedProgram, ProgramSummary } from '@/domain/program'
import type { ProgramDayStatus } from '@/domain/workout'
import type { MyProgram } from '@/workout/api'

import { findClient, readBody, statusOf } from './support/answers'
import { expect } from './support/journey'
import { test } from './support/signedIn'

test('a client reads their own programs, without drafts and the trainer’s notes', async ({
  signIn,
}) => {
  const client = await signIn('client')
  const programs = await readBody<MyProgram[]>(client.get('my/program'))
  expect(programs.map(({ status }) => status)).not.toContain('Draft')
  const running = programs.filter(({ status }) => status === 'Active')
  expect(running).toHaveLength(1)
  const path = `my/program/${running[0]?.id}`
  const { trainingDays } = await readBody<AssignedProgram>(client.get(path))
  const entries = trainingDays.flatMap(({ exercises }) => exercises)
  // The set collapses equal notes, so this demands null in every entry and at least one entry:
  // without exercises the set would be empty and differ from the one holding null.
  expect(new Set(entries.map(({ note }) => note))).toEqual(new Set([null]))

  const status = await readBody<ProgramDayStatus[]>(
    client.get(`my/workout-results/program-days-status?programId=${running[0]?.id}`),
  )
  // Compares order as well as content: one status for each training day, in the order in which the
  // program lists its days.
  expect(status.map(({ trainingDayId }) => trainingDayId)).toEqual(trainingDays.map(({ id }) => id))
  // The path holds the first client's program id, so another client must get the answer for
  // something that does not exist.
  expect(await statusOf((await signIn('client2')).get(path))).toBe(404)
})

test('news are unread until the client has seen them; what waits stays', async ({ signIn }) => {
  const client = await signIn('client')
  const readCenter = () => readBody<ClientNotificationCenter>(client.get('my/notifications/center'))
  const before = await readCenter()
  // If nothing were unread beforehand, the 0 expected after marking would prove nothing.
  expect(before.unreadCount).toBeGreaterThan(0)
  // The badge adds what is unread to what waits for an action, so 3 and 2 make 5. Marking as read
  // may clear the first part and must leave the second as it was.
  expect(before.badgeCount).toBe(before.unreadCount + before.actionCount)
  await client.post('my/notifications/mark-as-read', { beforeUtc: new Date().toISOString() })
  const after = await readCenter()
  expect([after.unreadCount, after.actionCount]).toEqual([0, before.actionCount])
})

test('what one side does, the other is told', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const programs = await readBody<ProgramSummary[]>(trainer.get(`programs?clientId=${clientId}`))
  const program = `programs/${programs[0]?.id}`
  const { trainingDays } = await readBody<AssignedProgram>(trainer.get(program))
  // Shared by both completions and the deload. The same day and date are what make the second
  // exercise part of the same workout.
  const session = { trainingDayId: trainingDays[0]?.id, recordedDate: '2021-03-01' }
  const complete = (index: number) => {
    const exerciseEntryId = trainingDays[0]?.exercises[index]?.id
    const asUsual = { isDeload: false, deloadReasonId: null }
    const write = { programId: programs[0]?.id, exerciseEntryId, ...session, ...asUsual }
    return client.post('my/workout-results/complete-from-prescription', write)
  }
  const checkIns = await readBody<Checkin[]>(trainer.get(`check-ins?clientId=${clientId}`))
  // The order of the two statuses decides which variable gets which check-in. find gives undefined
  // if none matches, and the paths below would then contain that word instead of an id.
  const [open, sent] = ['pending', 'reviewed'].map((status) =>
    checkIns.find((checkIn) => checkIn.status === status),
  )
  const targets = { calories: 1800, protein: 120, fat: 60, carbs: 190 }

  const markAllAsRead = async () => {
    // One second is added so that news stamped at this very moment still fall before the limit and
    // do not leak into the next comparison.
    const upToNow = { beforeUtc: new Date(Date.now() + 1000).toISOString() }
    await trainer.post('notifications/mark-as-read', upToNow)
    await client.post('my/notifications/mark-as-read', upToNow)
  }
  const readNews = async () => {
    const ofTrainer = await readBody<TrainerNotification[]>(trainer.get('notifications/unread'))
    const center = await readBody<ClientNotificationCenter>(client.get('my/notifications/center'))
    const ofClient = center.recentNotifications.filter(({ isRead }) => !isRead)
    // The counter and the list must agree, otherwise an unread notification missing from the
    // recent ones would escape the comparison of types.
    expect(center.unreadCount).toBe(ofClient.length)
    // Order and duplicates survive the mapping, so a notification sent twice fails the test.
    const [toTrainer, toClient] = [ofTrainer, ofClient].map((news) =>
      news.map(({ notificationTypeId }) => notificationTypeId),
    )
    return { toTrainer, toClient }
  }
  const { WorkoutCompleted, DeloadInitiated, MacrosUpdated } = NotificationType
  const { CheckInPending, CheckInFeedback, ProgramActivated } = NotificationType
  // The acts are functions, so nothing is sent before its turn, after the news have been cleared.
  // The order of the rows matters: the second exercise stays silent because the first has already
  // announced the workout.
  const actions: [act: () => Promise<APIResponse>, news: object][] = [
    [() => complete(0), { toTrainer: [WorkoutCompleted] }],
    [() => complete(1), {}], // one more exercise of the same workout notifies nobody
    [
      () => trainer.post(`${program}/deload`, { ...session, reasonId: 1 }),
      { toClient: [DeloadInitiated] },
    ],
    [
      () =>
        trainer.put(`nutrition-plans/${clientId}/macros`, { ...targets, trainingDayMacros: null }),
      { toClient: [MacrosUpdated] },
    ],
    [
      () => trainer.post(`notifications/check-ins/${open?.id}/remind`),
      { toClient: [CheckInPending] },
    ],
    [
      () => trainer.post(`check-ins/${sent?.id}/feedback`, { text: 'Так держать' }),
      { toClient: [CheckInFeedback] },
    ],
    [() => trainer.post(`programs/${programs[1]?.id}/activate`), { toClient: [ProgramActivated] }],
  ]
  for (const [act, news] of actions) {
    await markAllAsRead()
    // Checked before the news are read, so that a refused action is not mistaken for one that
    // notifies nobody.
    expect(await statusOf(act())).toBeLessThan(300)
    // The spread replaces the empty defaults: { toClient: [MacrosUpdated] } is compared as {
    // toTrainer: [], toClient: [MacrosUpdated] }, so telling the wrong side fails as well.
    expect(await readNews()).toEqual({ toTrainer: [], toClient: [], ...news })
  }
})
