/*
 * Tests the service's exercise requests directly, without a browser page. Tests obtain a `Session`
 * from `signIn`, send requests through it and compare either the body or the bare status. They
 * cover the limits of searching, the checks on input, who may change an exercise, and what a
 * deletion does to the plans that use it. The last test works with data that is already stored,
 * and needs an exercise used by both a template and an active program.
 */
import { expect } from '@playwright/test'

import type { Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'
import type { ProgramTemplate } from '@/domain/program'

import { readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'
import { uploadFile } from './support/uploadFile'

const findExercises = (trainer: Session, query: string): Promise<ExercisePage<Exercise>> =>
  readBody(trainer.get(`exercises?${query}`))

const findBaseExercises = (
  trainer: Session,
  query: string,
): Promise<ExercisePage<SystemExercise>> => readBody(trainer.get(`system-exercises?${query}`))

/**
 * The values are untidy on purpose: spaces around the texts, an empty link and group 13 given
 * twice. They should come back trimmed, as null, and as groups 13 and 11 in that order.
 */
const squat = {
  name: '  Присед Ёжикова ',
  videoUrl: '',
  videoKey: null,
  description: ' Внизу — две секунды ',
  muscleGroupIds: [13, 11, 13],
  equipmentTypeId: 1,
  exerciseTypeId: 1,
}

test('the base catalogue is searched, filtered and paged', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const everything = await findBaseExercises(trainer, 'pageSize=200')
  expect(everything.totalCount).toBeGreaterThanOrEqual(150)
  // A page size of 200 is asked for and 50 is used: the service caps it and reports the size that
  // it applied.
  expect([everything.items.length, everything.pageSize]).toEqual([50, 50])

  const legs = await findBaseExercises(
    trainer,
    'muscleGroupIds=11&muscleGroupIds=13&equipmentTypeId=1&exerciseTypeId=1',
  )
  expect(legs.items.length).toBeGreaterThan(0)
  for (const { muscleGroups, equipmentTypeId, exerciseTypeId } of legs.items) {
    // Several muscle groups widen the search, so one of the two is enough, while equipment and
    // type must both match as well.
    expect(muscleGroups.some(({ id }) => id === 11 || id === 13)).toBe(true)
    expect([equipmentTypeId, exerciseTypeId]).toEqual([1, 1])
  }
  const oneGroup = await findBaseExercises(trainer, 'muscleGroupIds=15')
  expect(oneGroup.totalCount).toBeGreaterThan(0)
  expect(oneGroup.totalCount).toBeLessThan(everything.totalCount)
})

test('an exercise is checked, created, changed and found again', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  // Each case spoils one field of a valid exercise, so exactly one error is expected. The name of
  // 201 letters is one over the limit of 200.
  const faults = [
    [{ name: ' ' }, 'Укажите название упражнения'],
    [{ name: 'я'.repeat(201) }, 'Название — не больше 200 символов'],
    [{ exerciseTypeId: 4 }, 'Выберите тип упражнения'],
    [{ muscleGroupIds: [17] }, 'Такой мышечной группы нет'],
    [{ muscleGroups: [11] }, 'Неизвестное поле: muscleGroups'],
  ] as const
  for (const [fault, description] of faults) {
    const refusal = await trainer.post('exercises', { ...squat, ...fault })
    expect(refusal.status()).toBe(400)
    expect((await refusal.json()).errors).toEqual([expect.objectContaining({ description })])
  }

  const id = await readBody<string>(trainer.post('exercises', squat))
  // The query differs from the stored name in case, in the order of words and in "Е" for "Ё", and
  // must find it nevertheless.
  const find = async () => (await findExercises(trainer, 'searchTerm=ЕЖИКОВА присед')).items
  expect(await find()).toEqual([
    expect.objectContaining({
      id,
      name: 'Присед Ёжикова',
      description: 'Внизу — две секунды',
      muscleGroups: [
        { id: 13, name: 'Ягодицы' },
        { id: 11, name: 'Квадрицепс' },
      ],
      videoUrl: null,
      hasUploadedVideo: false,
      systemExerciseId: null,
    }),
  ])

  const videoKey = await uploadFile(trainer, 'exercise-video')
  // The type is taken out of the changes. The exercise must still have type 1 afterwards, so a
  // field that is left out keeps its stored value.
  const { exerciseTypeId: _, ...changes } = { ...squat, videoKey }
  // A key that did not come from an upload is refused, and the valid change that follows shows
  // that the key was the reason.
  expect(await statusOf(trainer.put(`exercises/${id}`, { ...changes, videoKey: 'a.mp4' }))).toBe(
    400,
  )
  expect(await statusOf(trainer.put(`exercises/${id}`, changes))).toBe(204)
  const [changed] = await find()
  expect(changed).toMatchObject({ videoKey, hasUploadedVideo: true, exerciseTypeId: 1 })
  expect(changed?.videoFileUrl).toContain(videoKey)

  // For another trainer the exercise does not appear to exist (404), whereas a client may not use
  // the list at all (403).
  const otherTrainer = await signIn('trainer2')
  expect(await statusOf(otherTrainer.put(`exercises/${id}`, changes))).toBe(404)
  expect(await statusOf(otherTrainer.delete(`exercises/${id}`))).toBe(404)
  expect(await statusOf((await signIn('client')).get('exercises'))).toBe(403)
})

test('a clone belongs to the trainer and remembers where it came from', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const [base] = (await findBaseExercises(trainer, 'pageSize=1')).items
  const id = await readBody<string>(trainer.post(`system-exercises/${base?.id}/clone`, {}))
  const own = await findExercises(trainer, `pageSize=50&searchTerm=${base?.name}`)
  // The trainer may own other exercises of the same name, so the clone is looked for among the
  // results by its `id`.
  expect(own.items).toContainEqual(
    expect.objectContaining({ id, name: base?.name, systemExerciseId: base?.id }),
  )
  expect(await statusOf(trainer.post('system-exercises/nothing/clone', {}))).toBe(404)
})

test('a deleted exercise leaves templates, and active programs keep it', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { items } = await findExercises(trainer, 'pageSize=50')
  const usages = await Promise.all(
    items.map(async ({ id }) => {
      const usage = await readBody<{ templateCount: number; activeProgramCount: number }>(
        trainer.get(`exercises/${id}/usage`),
      )
      return { id, ...usage }
    }),
  )
  const used = usages.find((usage) => usage.templateCount > 0 && usage.activeProgramCount > 0)
  // `name` is declared below, which works because `holds` first runs inside `countHolders`, after
  // `name` has its value. Calling it any earlier would throw.
  const holds = (plan: ProgramTemplate) =>
    plan.trainingDays.some(({ exercises }) =>
      exercises.some(({ exerciseName }) => exerciseName === name),
    )
  const name = items.find(({ id }) => id === used?.id)?.name
  // The lists are read just for their ids; the training days come from a separate request for each
  // plan.
  const readPlans = async (lists: string, details: string) => {
    const list = await readBody<{ items: { id: string }[] }>(trainer.get(lists))
    return Promise.all(
      list.items.map(({ id }) => readBody<ProgramTemplate>(trainer.get(`${details}/${id}`))),
    )
  }
  const countHolders = async () => {
    const templates = await readPlans('templates?pageSize=50', 'templates')
    const active = await readPlans('programs/list?status=active&pageSize=50', 'programs')
    return [templates.filter(holds).length, active.filter(holds).length]
  }
  const [templatesBefore, programsBefore] = await countHolders()
  // This also guards the deletion: if no exercise was used in both places, `name` is undefined, no
  // template matches and the test stops here.
  expect(templatesBefore).toBeGreaterThan(0)
  expect(await statusOf(trainer.delete(`exercises/${used?.id}`))).toBe(204)
  // Templates lose the exercise, while as many active programs as before still contain it.
  expect(await countHolders()).toEqual([0, programsBefore])
  expect(await statusOf(trainer.get(`exercises/${used?.id}/usage`))).toBe(404)
})
