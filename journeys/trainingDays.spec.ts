/*
 * Checks over HTTP how days and exercises are edited in programs and in templates. `KINDS` holds
 * what differs between the two, and a loop registers the same pair of tests for both rows: one for
 * days, one for exercises. These tests create a program or template of their own, change it step
 * by step and read it back as a whole, so later expectations rest on the order left by earlier
 * steps. A last test follows a template through search, copy and removal.
 */
import { expect } from '@playwright/test'

import type { Exercise, ExercisePage } from '@/domain/exercise'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramTemplate } from '@/domain/program'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'

/**
 * The fields a new template needs apart from its days. The last test overrides the name and the
 * schedule mode.
 */
const settings = { name: 'Новая', splitId: 1, clientFeedbackModeId: 1, scheduleModeId: 1 }

/**
 * Resolves to the id of the new program, which the tests append to `root` to get its path.
 */
async function createProgram(trainer: Session): Promise<string> {
  const clientId = await findClient(trainer, { searchTerm: 'Орлов' })
  const program = { clientId, name: 'Новая', splitId: 1, startDate: '2030-01-07', weeks: 4 }
  return readBody(trainer.post('programs/from-scratch', program))
}

/** Programs and templates have the same days, but some different paths. */
const KINDS = [
  {
    root: 'programs',
    create: createProgram,
    prescriptionPath: '/prescription',
    // Where a group is dissolved: for `days/7` this gives `days/7/groups`, while a template leaves
    // the day out and has plain `groups`. Creating a group goes through the day in both kinds.
    groupsPath: (day: string) => `${day}/groups`,
    groupType: {},
    canRename: false,
  },
  {
    root: 'templates',
    create: (trainer: Session) =>
      readBody<string>(trainer.post('templates', { ...settings, days: [] })),
    prescriptionPath: '',
    groupsPath: () => 'groups',
    groupType: { typeId: 1 },
    canRename: true,
  },
]

/**
 * Gives the exercise at `index` among the first 50 of a type. It throws if there is none, so that
 * a small library fails here with a clear message and not later through a missing id.
 */
async function findExercise(trainer: Session, exerciseTypeId: number, index = 0) {
  const query = `exercises?pageSize=50&exerciseTypeId=${exerciseTypeId}`
  const { items } = await readBody<ExercisePage<Exercise>>(trainer.get(query))
  const exercise = items[index]
  if (!exercise) throw new Error('The library is too small')
  return exercise
}

// Runs while the tests are being collected. `root` is part of the titles, which keeps the titles
// of the two rows apart.
for (const { root, create, prescriptionPath, groupsPath, groupType, canRename } of KINDS) {
  test(`days of ${root} are added, renamed, ordered and removed`, async ({ signIn }) => {
    const trainer = await signIn('trainer')
    const path = `${root}/${await create(trainer)}`
    // Reduces the days to short rows of name, position, weekday and times per week, in the order
    // the server returns them.
    const readDays = async () =>
      (await readBody<ProgramTemplate>(trainer.get(path))).trainingDays.map(
        ({ name, order, dayOfWeek, timesPerWeek }) => [name, order, dayOfWeek, timesPerWeek],
      )
    const add = (name: string, dayOfWeek: number | null, timesPerWeek: number | null = null) =>
      trainer.post(`${path}/days`, { name, dayOfWeek, timesPerWeek })

    // A day has either a weekday or a number of times per week. Both together are refused with a
    // message that says so, and neither gives 400.
    const refusal = await add('Всё сразу', 1, 2)
    expect((await refusal.json()).errors).toEqual([
      expect.objectContaining({
        description: 'Укажите либо день недели, либо число тренировок в неделю',
      }),
    ])
    expect(await statusOf(add('Ни то ни сё', null))).toBe(400)

    // Weekday 0 is a real value here, so code that takes it for "not set" would break this step.
    const first = await readBody<string>(add('Верх', 0))
    const second = await readBody<string>(add('Низ', 3))
    const third = await readBody<string>(add('Кардио', null, 2))
    const day = { dayOfWeek: 0, timesPerWeek: null }
    const rename = (changes: object) =>
      statusOf(trainer.put(`${path}/days/${first}`, { name: 'Жим', ...changes }))
    // A template accepts a name alone and keeps the schedule of the day. A program wants the
    // schedule along with the name, so the next request, which has both, suits either kind.
    expect(await rename({}), 'the name alone').toBe(canRename ? 204 : 400)
    expect(await rename(day)).toBe(204)
    // `dayOfWeek: 4` must come after the spread, or the 0 from `day` would win.
    await trainer.put(`${path}/days/${second}`, { ...day, name: 'Присед', dayOfWeek: 4 })
    const order = (orderedDayIds: string[]) =>
      statusOf(trainer.put(`${path}/days/order`, { orderedDayIds }))
    // An order has to name all the days: two ids out of three give 409. With the full list the
    // positions are numbered anew from 1.
    expect(await order([third, first])).toBe(409)
    expect(await order([third, first, second])).toBe(204)
    expect(await readDays()).toEqual([
      ['Кардио', 1, null, 2],
      ['Жим', 2, 0, null],
      ['Присед', 3, 4, null],
    ])
    // Removing the first day moves the others up to 1 and 2. The copy then goes right behind its
    // source, at 2, and pushes the last day to 3.
    await trainer.delete(`${path}/days/${third}`)
    await trainer.post(`${path}/days/${first}/duplicate`)
    expect(await readDays()).toEqual([
      ['Жим', 1, 0, null],
      ['Жим (копия)', 2, 0, null],
      ['Присед', 3, 4, null],
    ])
  })

  test(`exercises of ${root} are planned, joined and replaced`, async ({ signIn }) => {
    const trainer = await signIn('trainer')
    const path = `${root}/${await create(trainer)}`
    const dayId = await readBody<string>(
      trainer.post(`${path}/days`, { name: 'Верх', dayOfWeek: 1, timesPerWeek: null }),
    )
    const day = `${path}/days/${dayId}`
    const readEntries = async () =>
      (await readBody<ProgramTemplate>(trainer.get(path))).trainingDays[0]?.exercises ?? []
    // The three lookups run side by side, but `Promise.all` keeps the order of the indexes, so
    // `strength[1]` below is the second exercise of the list.
    const strength = await Promise.all([0, 1, 2].map((index) => findExercise(trainer, 1, index)))
    const cardio = await findExercise(trainer, 2)
    const prescription = defaultPrescriptionForType(1)
    // Added one after another so that the entries get the order of `strength`: `a`, `b` and `c`
    // stand for its items 0, 1 and 2.
    for (const { id: exerciseId } of strength) {
      const entry = { ...prescription, exerciseId, intensityTechniqueId: 0 }
      expect(await statusOf(trainer.post(`${day}/exercises`, entry))).toBeLessThan(300)
    }
    const [a = '', b = '', c = ''] = (await readEntries()).map(({ id }) => id)

    // an entry with a prescription of its own for each set
    const { sets: _, ...targets } = prescription
    const sets = [
      { ...targets, setNumber: 1, repsMin: 5, weight: 62.5, intensityTechniqueId: null },
      { ...targets, setNumber: 2, repsMin: 10, weight: 50, intensityTechniqueId: 1 },
    ]
    const technique = { intensityTechniqueId: 0, individualSetPrescriptions: sets }
    const work = { ...prescription, sets: 2, tempo: '3-1-1', ...technique }
    // A program has a path of its own for the prescription, while a template changes it through
    // the entry itself. `changes` come last and override `work`.
    const save = (changes: object) =>
      trainer.put(`${day}/exercises/${b}${prescriptionPath}`, { ...work, ...changes })
    // The two requests differ in `rpe` alone, so the 400 is due to the 11.
    expect(await statusOf(save({ rpe: 11 }))).toBe(400)
    expect(await statusOf(save({}))).toBe(204)
    // A note of mere spaces is stored as null, and one with text loses the spaces around it.
    await trainer.put(`${day}/exercises/${b}/note`, { note: '  ' })
    await trainer.put(`${day}/exercises/${c}/note`, { note: ' Беречь плечо ' })
    const [, planned, noted] = await readEntries()
    expect(planned).toMatchObject({
      prescription: { sets: 2, tempo: '3-1-1' },
      individualSetPrescriptions: sets,
      note: null,
    })
    expect(noted?.note).toBe('Беречь плечо')

    // the members of a superset are moved together
    const readSupersets = async () =>
      (await readEntries()).map(({ id, order, exerciseGroupId }) => [
        id,
        order,
        exerciseGroupId !== null,
      ])
    // One entry is too few for a group. Joining `a` and `c` moves `c` up from 3 to 2, next to `a`,
    // and `b` down to 3.
    expect(await statusOf(trainer.post(`${day}/groups`, { ...groupType, entryIds: [a] }))).toBe(400)
    await trainer.post(`${day}/groups`, { ...groupType, entryIds: [a, c] })
    expect(await readSupersets()).toEqual([
      [a, 1, true],
      [c, 2, true],
      [b, 3, false],
    ])
    const groupId = (await readEntries())[0]?.exerciseGroupId ?? ''
    const dissolve = `${path}/${groupsPath(`days/${dayId}`)}/${groupId}`
    expect(await statusOf(trainer.delete(dissolve))).toBe(204)
    // `every` is also true for an empty list. That the three entries are still there follows from
    // the reordering below, which accepts exactly their ids.
    expect((await readEntries()).every(({ exerciseGroupId }) => exerciseGroupId === null)).toBe(
      true,
    )
    const reorder = (orderedEntryIds: string[]) =>
      statusOf(trainer.put(`${day}/exercises/order`, { orderedEntryIds }))
    expect(await reorder([a, b])).toBe(409)
    // Puts `b` back in second place. The steps below need `a` to be first, since they read the
    // alternatives from the first entry.
    expect(await reorder([a, b, c])).toBe(204)

    // an alternative of the same type follows the main exercise, another one has its own targets
    const alternatives = `${day}/exercises/${a}/substitutions`
    await trainer.post(alternatives, { exerciseId: strength[1]?.id })
    await trainer.post(alternatives, { exerciseId: cardio.id })
    const readAlternatives = async () => (await readEntries())[0]?.allowedSubstitutions ?? []
    // Null means that the alternative uses the targets of the main exercise. The one of another
    // type can't share them and gets 1200 seconds.
    const [same, other] = await readAlternatives()
    expect(same?.prescriptionOverride).toBeNull()
    expect(other?.prescriptionOverride?.prescription.durationSeconds).toBe(1200)
    expect(await statusOf(trainer.post(alternatives, { exerciseId: cardio.id, sets: 0 }))).toBe(400)

    // The entry keeps its id and takes over the exercise and targets of the alternative. The
    // former main exercise goes to the place that becomes free: item 1 and cardio turn into item 1
    // and item 0.
    await trainer.post(`${alternatives}/${other?.id}/promote`)
    const [promoted] = await readEntries()
    expect(promoted).toMatchObject({
      id: a,
      exerciseName: cardio.name,
      prescription: { durationSeconds: 1200 },
    })
    expect((await readAlternatives()).map(({ exerciseName }) => exerciseName)).toEqual([
      strength[1]?.name,
      strength[0]?.name,
    ])
    // The alternative that remains moves from position 2 to 1. Entries close the gap in the same
    // way below.
    await trainer.delete(`${alternatives}/${same?.id}`)
    expect((await readAlternatives()).map(({ order }) => order)).toEqual([1])

    await trainer.delete(`${day}/exercises/${a}`)
    expect((await readEntries()).map(({ id, order }) => [id, order])).toEqual([
      [b, 1],
      [c, 2],
    ])
  })
}

test('a template is created with its days, found, copied and removed', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const days = [{ name: 'День 1', dayOfWeek: null, timesPerWeek: 3 }]
  const template = { ...settings, name: 'Ёлочка', scheduleModeId: 2, days }
  const id = await readBody<string>(trainer.post('templates', template))
  const find = (query: string) =>
    readBody<{ items: object[]; totalCount: number }>(trainer.get(`templates?${query}`))
  // The search ignores case and takes "ё" and "е" for the same letter. The single day, trained 3
  // times a week, gives the 3 planned sessions.
  expect(await find('searchTerm=елочка&splitId=1')).toEqual({
    items: [
      expect.objectContaining({
        id,
        split: 'Full Body',
        trainingDayCount: 1,
        plannedSessionCount: 3,
      }),
    ],
    totalCount: 1,
  })
  const copyId = await readBody<string>(
    trainer.post(`templates/${id}/duplicate`, { newName: 'Ёлочка (копия)' }),
  )
  // The original goes before the copy is read, which shows that the copy has days of its own.
  expect(await statusOf(trainer.delete(`templates/${id}`))).toBe(204)
  expect(await statusOf(trainer.get(`templates/${id}`))).toBe(404)
  const copy = await readBody<ProgramTemplate>(trainer.get(`templates/${copyId}`))
  expect(copy.trainingDays).toEqual([expect.objectContaining({ name: 'День 1', timesPerWeek: 3 })])
  expect(await statusOf((await signIn('trainer2')).get(`templates/${copyId}`))).toBe(404)
})
