/*
 * Exercises the check-in, template and pose endpoints through signed-in sessions alone, without
 * opening a page. Each test signs in the roles it needs, sends its requests in order, and then
 * either reads the stored state back with `readBody` or looks at the bare status with `statusOf`.
 * An id that is read or created early forms the path of the later calls, so the steps can't be
 * reordered freely. The first test needs a check-in of the client that is still pending.
 */
import { expect } from '@playwright/test'

import type { Checkin, CheckinTemplate, CheckinTemplateSummary } from '@/domain/checkin'
import type { PoseTemplate } from '@/domain/progress'

import { findClient, readBody, statusOf } from './support/answers'
import { test } from './support/signedIn'
import { uploadFile } from './support/uploadFile'

/**
 * Sends fields that a report leaves out as explicit nulls. In the first test only `measurements`
 * stays null, and it reads back as an empty list.
 */
const NOTHING = { weight: null, measurements: null, photos: null, answers: null, videos: null }

test('a client sends a check-in once, whole, and sees the answer to it', async ({ signIn }) => {
  const client = await signIn('client')
  const history = await readBody<Checkin[]>(client.get('my/check-ins'))
  const open = history.find(({ status }) => status === 'pending')
  const path = `my/check-ins/${open?.id}`
  const { template } = await readBody<Checkin>(client.get(path))
  // Only fields with these type ids are answered as questions.
  const questions = (template?.fields ?? []).filter(({ typeId }) => [4, 5].includes(typeId))
  // The space and line break around the index are deliberate: the first answer is ` 0\n` and must
  // read back exactly so, which trimming would break.
  const answers = questions.map(({ id }, index) => ({ questionId: id, answerText: ` ${index}\n` }))
  const photo = await uploadFile(client, 'checkin-photo')
  const film = await uploadFile(client, 'checkin-video')
  const report = {
    ...NOTHING,
    weight: 61.4,
    answers,
    photos: [{ url: photo, poseId: 1 }],
    videos: [{ url: film }],
  }

  // A refused report must leave the check-in pending, or the whole one further down would get 409
  // instead of 204.
  const send = (body: object) => statusOf(client.post(`${path}/submit`, body))
  expect(await send({ ...report, answers: answers.slice(1) })).toBe(400)
  expect(await send({ ...report, weight: 725 })).toBe(400)
  expect(await send({ ...report, answers: [{ questionId: 'other', answerText: '9' }] })).toBe(400)
  // The upload itself succeeds, but it belongs to another client, so this client can't send it.
  const stolen = [{ url: await uploadFile(await signIn('client2'), 'checkin-photo'), poseId: 1 }]
  expect(await send({ ...report, photos: stolen })).toBe(400)
  // A video's address doesn't pass as a photo.
  expect(await send({ ...report, photos: [{ url: film, poseId: 1 }] })).toBe(400)
  expect(await send(report)).toBe(204)
  expect(await send(report)).toBe(409)
  expect(await readBody<Checkin>(client.get(path))).toMatchObject({
    status: 'submitted',
    data: {
      weight: 61.4,
      measurements: [],
      answers,
      photos: [{ poseId: 1, url: expect.stringContaining(photo) }],
      videos: [{ url: expect.stringContaining(film) }],
    },
  })

  const trainer = await signIn('trainer')
  await trainer.post(`check-ins/${open?.id}/feedback`, { text: 'Так держать' })
  await client.post(`${path}/view-feedback`)
  const { feedback } = await readBody<Checkin>(client.get(path))
  // A missing time fails here: `Date.parse('')` is NaN, and NaN isn't greater than 0.
  expect(Date.parse(feedback?.viewedOnUtc ?? '')).toBeGreaterThan(0)
  await client.post(`${path}/view-feedback`)
  // A second view must not move the time of the first.
  expect((await readBody<Checkin>(client.get(path))).feedback).toEqual(feedback)

  const stranger = await signIn('client2')
  expect(await statusOf(stranger.get(path))).toBe(404)
  expect(await statusOf(stranger.post(`${path}/submit`, report))).toBe(404)
})

test('a template shapes the next check-in, also once it is gone', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const field = { label: 'Пульс утром', typeId: 5, order: 2, required: false }
  const template = { name: ' Отпуск ', fields: [field], measurementPointIds: [2] }
  expect(await statusOf(trainer.post('check-in-templates', { ...template, fields: [] }))).toBe(400)
  const id = await readBody<string>(trainer.post('check-in-templates', template))
  const path = `check-in-templates/${id}`
  await trainer.put(`${path}/measurement-points`, { measurementPoints: [3, 1] })
  // The field with order 1 stands last here but comes first when read back: `order` decides, not
  // the position in the array. Measurement points, in contrast, keep the order they were sent in,
  // 3 before 1.
  const fields = [field, { ...field, label: 'Сон', order: 1 }]
  await trainer.put(`${path}/fields`, { fields })
  expect(await readBody<CheckinTemplate>(trainer.get(path))).toMatchObject({
    name: 'Отпуск',
    fields: [{ label: 'Сон' }, { label: 'Пульс утром' }],
    measurementPoints: [{ pointId: 3 }, { pointId: 1 }],
  })
  const other = await signIn('trainer2')
  expect(await statusOf(other.get(path))).toBe(404)

  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  // The immediate first check-in is what the client reads at the end, so the template has to be
  // assigned before it is deleted.
  const assignment = { templateId: id, frequencyId: 4, firstCheckInImmediate: true }
  await trainer.post(`clients/${clientId}/check-in-templates`, assignment)
  const list = await readBody<CheckinTemplateSummary[]>(trainer.get('check-in-templates'))
  expect(list.find((summary) => summary.id === id)).toMatchObject({
    fieldCount: 2,
    scheduleFrequencyName: 'Ежедневно',
  })
  expect(await statusOf(trainer.delete(path))).toBe(204)
  expect(await statusOf(trainer.get(path))).toBe(404)

  const client = await signIn('client')
  const shapes = (await readBody<Checkin[]>(client.get('my/check-ins')))
    .filter(({ status }) => status === 'pending')
    .map(({ template }) => template?.fields.map(({ label }) => label))
  // The pending check-in keeps its fields although the template now answers 404. The client may
  // have other pending ones, hence a search in the list.
  expect(shapes).toContainEqual(['Сон', 'Пульс утром'])
})

test('a trainer has poses of their own, beside those that everybody has', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const client = await signIn('client')
  const read = (session = trainer) => readBody<PoseTemplate[]>(session.get('pose-templates'))
  const before = await read()
  // Takes the first pose for a shared one, which a trainer may not change.
  const [system] = before
  const change = { name: 'Мостик', displayOrder: 9 }
  expect(await statusOf(trainer.put(`pose-templates/${system?.id}`, change))).toBe(403)

  const { id } = await readBody<PoseTemplate>(trainer.post('pose-templates', change))
  await trainer.put(`pose-templates/${id}`, { ...change, name: 'Мост' })
  const pose = { id, name: 'Мост', displayOrder: 9, isSystem: false }
  // Compares the whole list: the new pose comes last, under its changed name.
  expect(await read()).toEqual([...before, pose])
  expect(await read(client)).toContainEqual(pose)
  expect(await read(await signIn('trainer2'))).not.toContainEqual(pose)

  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const url = await uploadFile(trainer, 'progress-photo', clientId)
  const photo = { clientId, url, poseId: id, photoDate: '2021-03-01' }
  // Uploaded without a client, so it can't be attached to one.
  const ofNobody = await uploadFile(trainer, 'progress-photo')
  expect(await statusOf(trainer.post('photos', { ...photo, url: ofNobody }))).toBe(400)
  await trainer.post('photos', photo)
  // A pose in use can't be deleted; once its photo is gone, the same call gets 204.
  expect(await statusOf(trainer.delete(`pose-templates/${id}`))).toBe(409)
  const [added] = await readBody<{ id: string }[]>(
    trainer.get(`photos?clientId=${clientId}&poseId=${id}`),
  )
  await trainer.delete(`photos/${added?.id}`)
  expect(await statusOf(trainer.delete(`pose-templates/${id}`))).toBe(204)
  expect(await read()).toEqual(before)
})
