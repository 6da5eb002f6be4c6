import type { ClientNotificationCenter } from '@/domain/notification'
import type { AssignedProgram } from '@/domain/program'
import type { ProgramDayStatus } from '@/domain/workout'
import type { MyProgram } from '@/workout/api'

import { readBody, statusOf } from './support/answers'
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
  expect(new Set(entries.map(({ note }) => note))).toEqual(new Set([null]))

  const status = await readBody<ProgramDayStatus[]>(
    client.get(`my/workout-results/program-days-status?programId=${running[0]?.id}`),
  )
  expect(status.map(({ trainingDayId }) => trainingDayId)).toEqual(trainingDays.map(({ id }) => id))
  expect(await statusOf((await signIn('client2')).get(path))).toBe(404)
})

test('news are unread until the client has seen them; what waits stays', async ({ signIn }) => {
  const client = await signIn('client')
  const readCenter = () => readBody<ClientNotificationCenter>(client.get('my/notifications/center'))
  await client.post('my/notifications/mark-as-read', { beforeUtc: '2020-01-01T00:00:00Z' })
  const before = await readCenter()
  expect(before.unreadCount).toBeGreaterThan(0)
  expect(before.badgeCount).toBe(before.unreadCount + before.actionCount)
  await client.post('my/notifications/mark-as-read', { beforeUtc: new Date().toISOString() })
  const after = await readCenter()
  expect([after.unreadCount, after.actionCount]).toEqual([0, before.actionCount])
})
