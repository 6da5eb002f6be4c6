/*
 * Checks what is carried along when a plan is copied: from a template to a client, from a client's
 * program to a template or another client, and on to the next mesocycle. One template with groups,
 * notes, loads and alternatives is the source for all copies. What belongs to one client must not
 * reach others, but has to survive in that client's next program.
 */
import { expect, test } from 'vitest'

import { addAlternative } from './alternatives'
import {
  assignTemplate,
  copyToClient,
  nextMesocycleName,
  saveAsTemplate,
  startNextMesocycle,
} from './assignments'
import type { PlannedDay, ProgramRow, TemplateRow } from './plan'
import { dayOf } from './plans.fixture'

/**
 * Each call starts a new count, so the ids are predictable and recognisable by `new-`.
 */
function assignment(clientId: string | null = 'client') {
  let number = 0
  const createId = () => `new-${++number}`
  return {
    createId,
    createdOnUtc: '2025-03-01T10:00:00Z',
    clientId,
    startDate: '2025-03-03',
    weeks: 4,
  }
}

/**
 * Exercises A and B form a group and C stands alone. Each has a note and an alternative with its
 * own loads, so that a copy which forgets the alternatives is noticed.
 */
const template: TemplateRow = {
  id: 'template',
  trainerId: 'trainer',
  name: 'Сила',
  splitId: 1,
  clientFeedbackModeId: 2,
  scheduleModeId: 1,
  createdOnUtc: '2025-01-01T10:00:00Z',
  trainingDays: [
    dayOf('day', 'A1 B1 C', {
      exercises: dayOf('day', 'A1 B1 C').exercises.map((exercise) => ({
        ...addAlternative(exercise, {
          id: `${exercise.id}-alternative`,
          exerciseId: 'D',
          ownWork: exercise,
        }),
        note: 'Колено',
      })),
    }),
  ],
}

/**
 * Made from the template by the code under test, then given what only a running program has. The
 * comment takes its exercise id from the draft, so that it refers to an exercise that exists.
 */
function program(): ProgramRow {
  const draft = assignTemplate(template, assignment())
  const exerciseEntryId = draft.trainingDays[0]?.exercises[0]?.id ?? ''
  return {
    ...draft,
    status: 'Active',
    trainerComments: [{ id: 'comment', exerciseEntryId, text: 'Медленнее' }],
    workoutDeloads: [{ trainingDayId: 'new-2', recordedDate: '2025-03-03', reasonId: 1 }],
  }
}

/**
 * Alternatives are included, as their ids must be renewed too.
 */
function idsIn(days: readonly PlannedDay[]): string[] {
  return days.flatMap((day) => [
    day.id,
    ...day.exercises.flatMap((exercise) => [
      exercise.id,
      ...exercise.alternatives.map((alternative) => alternative.id),
    ]),
  ])
}

test('a template becomes a draft with dates, ids of its own and the notes', () => {
  const draft = assignTemplate(template, assignment())
  // The end date is inclusive: 4 weeks are 28 days, and the 28th day from 3 March is 30 March.
  expect(draft).toMatchObject({
    status: 'Draft',
    name: 'Сила',
    duration: { startDate: '2025-03-03', endDate: '2025-03-30', weeks: 4 },
  })
  const ids = idsIn(draft.trainingDays)
  // Twice as many distinct ids as in the draft means that none repeats within the draft or the
  // template and none is shared by both.
  expect(new Set([...ids, ...idsIn(template.trainingDays)]).size).toBe(ids.length * 2)
  const [first, second, third] = draft.trainingDays[0]?.exercises ?? []
  expect(first).toMatchObject({ exerciseId: 'A', note: 'Колено', prescription: { weight: 60 } })
  // The group gets a new id as well, but its members must still share it, while a single exercise
  // stays without a group.
  expect(first?.exerciseGroupId).toMatch(/^new-/)
  expect(second?.exerciseGroupId).toBe(first?.exerciseGroupId)
  expect(third?.exerciseGroupId).toBeNull()
})

test.each([
  ['a template', () => saveAsTemplate(program(), 'Новая', assignment())],
  ['another client', () => copyToClient(program(), 'Новая', assignment('other'))],
])('neither loads nor notes of a client go to %s', (_, copy) => {
  const { name, trainingDays } = copy()
  // Only the load is cleared; the 3 sets checked below belong to the plan itself and stay.
  const load = { weight: null, rpe: null, rir: null }
  expect(name).toBe('Новая')
  for (const exercise of trainingDays[0]?.exercises ?? []) {
    expect(exercise).toMatchObject({ note: null, prescription: { sets: 3, ...load } })
    // An alternative's own prescription could leak the client's loads just as the main one could.
    expect(exercise.alternatives).toMatchObject([{ ownWork: { prescription: load } }])
  }
})

test('the next mesocycle goes on with loads, notes and comments, but not with deloads', () => {
  const next = startNextMesocycle(program(), assignment())
  const exercise = next.trainingDays[0]?.exercises[0]
  expect(next).toMatchObject({ status: 'Draft', clientId: 'client', workoutDeloads: [] })
  expect(exercise).toMatchObject({ note: 'Колено', prescription: { weight: 60, rpe: 8 } })
  // The comment must refer to the exercise's id in the new program, or it would be attached to
  // nothing there.
  expect(next.trainerComments).toMatchObject([{ exerciseEntryId: exercise?.id, text: 'Медленнее' }])
})

// A name without a number counts as the first mesocycle. The step from 9 to 10 shows that the
// whole number is counted up and that the suffix is replaced, not added again.
test.each([
  ['Сила', 'Сила — мезоцикл 2'],
  ['Сила — мезоцикл 9', 'Сила — мезоцикл 10'],
])('"%s" is followed by "%s"', (name, next) => {
  expect(nextMesocycleName(name)).toBe(next)
})
