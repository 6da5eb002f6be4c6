/*
 * Checks over the API, without a browser, which program counts as a trainer's own current one and
 * who may reach it. The first test follows the statuses from Active through Draft to Completed,
 * comparing `my-training` with its history after a new program is assigned. The second asks for
 * one program's address as other users, then for a client's program through the trainer's own
 * address.
 */
import { expect } from '@playwright/test'

import type {
  ProgramListItem,
  SelfProgramHistoryItem,
  SelfTrainingProgram,
  TemplateSummary,
} from '@/domain/program'
import type { Page } from '@/domain/programRequests'

import { readBody, statusOf } from './support/answers'
import { test } from './support/signedIn'

const period = { startDate: '2030-01-07', weeks: 4 }

test('a trainer trains by one program at a time, and the others are the past', async ({
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const readCurrent = () => readBody<SelfTrainingProgram>(trainer.get('my-training'))
  // Entries are cut down to pairs of id and status, so one `toEqual` can check order, membership
  // and status together.
  const readHistory = async () =>
    (await readBody<SelfProgramHistoryItem[]>(trainer.get('my-training/history'))).map(
      ({ id, status }) => [id, status],
    )

  const former = await readCurrent()
  expect(former.status).toBe('Active')
  expect(former.completionRate?.percentage).toBeGreaterThan(0)
  // The first entry is the current program and is skipped; `past` is the one after it.
  const [, past] = await readHistory()
  expect(past?.[1]).toBe('Completed')

  const [template] = (await readBody<Page<TemplateSummary>>(trainer.get('templates'))).items
  const assigned = await readBody<string>(
    trainer.post('my-training/from-template', { templateId: template?.id, ...period }),
  )
  const current = await readCurrent()
  expect([current.id, current.status]).toEqual([assigned, 'Draft'])
  expect(current.trainingDays).toHaveLength(template?.trainingDayCount ?? 0)
  // Assigning a program completes the running one at once, although the new one is still a draft.
  // The newest stands first, and the older entry stays as it was.
  expect(await readHistory()).toEqual([[assigned, 'Draft'], [former.id, 'Completed'], past])

  const path = `my-training/${assigned}`
  // A draft cannot be completed and gives 409. The same call succeeds with 204 once the program
  // has been activated.
  expect(await statusOf(trainer.post(`${path}/complete`))).toBe(409)
  expect(await statusOf(trainer.put(`${path}/activate`, undefined))).toBe(204)
  const running = await readBody<Page<ProgramListItem>>(
    trainer.get('programs/list?status=active&pageSize=100'),
  )
  // The list mixes personal programs with those of clients. The large page size keeps the personal
  // one from falling onto a later page.
  expect(running.items.filter(({ isPersonal }) => isPersonal)).toMatchObject([{ id: assigned }])
  expect(await statusOf(trainer.post(`${path}/complete`))).toBe(204)
  // On this GET 204 means that no current program is left, unlike the 204 above, which confirms a
  // change.
  expect(await statusOf(trainer.get('my-training'))).toBe(204)

  const scratch = { name: 'Своя', splitId: 5, ...period }
  await trainer.post('my-training/from-scratch', scratch)
  expect(await readCurrent()).toMatchObject({ name: 'Своя', status: 'Draft', trainingDays: [] })
})

test('nobody reaches another trainer’s own training, nor a client’s program by that way', async ({
  signIn,
}) => {
  const trainer = await signIn('trainer')
  const { id } = await readBody<SelfTrainingProgram>(trainer.get('my-training'))
  const other = await signIn('trainer2')
  // Three refusals differ: 204 for a trainer without a program, 404 for someone else's id, as if
  // it did not exist, and 403 for a client.
  expect(await statusOf(other.get('my-training'))).toBe(204)
  expect(await statusOf(other.get(`my-training/${id}`))).toBe(404)
  expect(await statusOf(other.delete(`my-training/${id}`))).toBe(404)
  expect(await statusOf((await signIn('client')).get(`my-training/${id}`))).toBe(403)

  const { items } = await readBody<Page<ProgramListItem>>(
    trainer.get('programs/list?status=active'),
  )
  // The trainer sees this client's program in the list, yet the address for own training answers
  // 404 for it.
  const foreign = items.find(({ isPersonal }) => !isPersonal)
  expect(await statusOf(trainer.get(`my-training/${foreign?.id}`))).toBe(404)
})
