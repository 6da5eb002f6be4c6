/*
 * Checks how a stored entry is matched with the exercise that was just added, both with and
 * without an original exercise id.
 */
import { expect, test } from 'vitest'

import { emptyPrescription } from '@/domain/prescription'

import { benchPress } from './entry.fixture'
import { isAddedExercise } from './entryMutations'

const muscleGroups = [
  { id: 1, name: 'Грудь' },
  { id: 9, name: 'Трицепс' },
]
const entry = { ...benchPress, muscleGroups }
const added = {
  data: { ...emptyPrescription(), exerciseId: 'bench-press', intensityTechniqueId: 0 as const },
  entry,
}

// The first three entries have no originalExerciseId and are compared by description. The last two
// have one, and it alone decides, whatever the name says.
test.each([
  [
    'of a template, with muscles in another order',
    { muscleGroups: muscleGroups.toReversed() },
    true,
  ],
  ['of a template, with another name', { exerciseName: 'Жим гантелей' }, false],
  ['of a template, with other equipment', { equipmentTypeId: 2 }, false],
  ['of a program', { originalExerciseId: 'bench-press', exerciseName: 'Жим' }, true],
  ['of a program, for a namesake', { originalExerciseId: 'other' }, false],
])('an entry %s is for the added exercise: %o %s', (_, changes, expected) => {
  // The stored id differs from the added entry's, so a match can't come from the ids.
  expect(isAddedExercise({ ...entry, id: 'stored', ...changes }, added)).toBe(expected)
})
