/*
 * Checks how queued writes change the results of a training day before the service has answered.
 * Each write is built from the same exercise, date, program and day, so that it meets the stored
 * result unless a test overrides one of these.
 */
import { expect, test } from 'vitest'

import type { OutboxOp } from '@/core/outbox'
import type { WorkoutResult } from '@/domain/workout'

import { findWritesOfDay, withQueued } from './withQueued'

const squat = { exerciseEntryId: 'squat', recordedDate: '2030-05-01' }
const place = { programId: 'program', trainingDayId: 'day', ...squat }
const goblet = { exerciseId: 'goblet', exerciseName: 'Присед с гирей' }
const set = (reps: number) => ({ setNumber: 1, reps })

/**
 * The end of the path decides the method: '/stored' gives a PUT to the result with that id, while
 * '' and '/skip' give a POST. The changes come last, so they can replace the path as well.
 */
function write(path: string, body: object, changes: Partial<OutboxOp> = {}): OutboxOp {
  return {
    opId: path,
    identityId: 'anna',
    authorizationScopeId: 'scope',
    method: path.endsWith('stored') ? 'PUT' : 'POST',
    path: `my/workout-results${path}`,
    body: { ...place, ...body },
    dedupeKey: path,
    capturedAt: '2030-05-01T10:00:00.000Z',
    status: 'pending',
    attempts: 0,
    lastError: null,
    nextRetryAt: 0,
    visibility: 'visible',
    revision: 1,
    ...changes,
  }
}

const stored = {
  id: 'stored',
  ...squat,
  status: 'Substituted',
  sets: [set(8)],
  note: 'Легко',
  performedExercise: goblet,
  substitutionReason: 'Занята стойка',
  attachments: [{ id: 'video' }],
} as unknown as WorkoutResult

// Each row has a title, the results before the write, the write and the fields expected
// afterwards.
test.each([
  ['a record', [], write('', { status: 1, sets: [set(9)] }), { status: 'Completed', note: null }],
  [
    'a replaced exercise',
    [],
    write('', { status: 1, sets: [set(9)], performedExercise: goblet }),
    { status: 'Substituted', performedExercise: goblet },
  ],
  ['a skip', [], write('/skip', { note: 'Болит' }), { status: 'Skipped', sets: [], note: 'Болит' }],
  [
    'a record of what is recorded elsewhere too',
    [stored],
    write('', { status: 1, sets: [set(9)] }),
    { id: 'stored', status: 'Completed', sets: [set(9)], note: 'Легко', performedExercise: null },
  ],
  [
    'a correction that leaves the replacement alone',
    [stored],
    write('/stored', { sets: [set(9)], note: '' }),
    { status: 'Substituted', sets: [set(9)], note: '', performedExercise: goblet },
  ],
  [
    'a correction that takes it back',
    [stored],
    write('/stored', { sets: [set(9)], performedExercise: null, substitutionReason: null }),
    { status: 'Completed', performedExercise: null, attachments: [{ id: 'video' }] },
  ],
  [
    'a correction of a skip',
    [{ ...stored, status: 'Skipped' as const, sets: [], performedExercise: null }],
    write('/stored', { sets: [set(9)] }),
    { status: 'Completed' },
  ],
])('%s', (_, results, op, expected) => {
  const queued = { opId: op.opId, state: 'waiting' }
  // toMatchObject also compares the length of the array, so a second record of the squat must
  // replace the stored result and not stand beside it.
  expect(withQueued(results, [op])).toMatchObject([{ ...squat, ...expected, queued }])
})

test('an exercise that is recorded can’t be skipped any more', () => {
  // toEqual rules out a queued mark too: an ignored skip leaves no trace on the result.
  expect(withQueued([stored], [write('/skip', {})])).toEqual([stored])
})

test('each day shows its own writes, the refused with their reason', () => {
  const refused = write('/skip', {}, { status: 'failed', lastError: 'Нет такой программы' })
  // The first two are dropped by findWritesOfDay, for their day and for the scope of their path.
  // The third belongs to the day but names no exercise, so withQueued passes over it.
  const others = [
    write('', { trainingDayId: 'another' }),
    write('', {}, { path: 'workout-results' }),
    write('', { exerciseEntryId: undefined }),
  ]
  const writes = findWritesOfDay([...others, refused], 'client', 'program', 'day')
  expect(withQueued([], writes)).toMatchObject([
    { queued: { state: 'refused', reason: 'Нет такой программы' } },
  ])
})
