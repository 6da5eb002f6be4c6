/*
 * Checks which values the editor opens with after a save, while the list still holds the old
 * object.
 */
import { expect, test } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { squat } from '../exercise.fixture'
import { useExerciseEditing } from './useExerciseEditing'
import { toFormValues } from './values'

test('what was just saved is not undone by the next change, though the list is still the old one', async () => {
  await startFakeService()
  const { result: editing } = await openScreen(useExerciseEditing)
  editing.start(squat)
  const filmed = { ...toFormValues(squat), videoMode: 'upload', videoKey: 'video/1.mp4' } as const
  await editing.save(filmed)

  // The very same object finds the values just saved.
  editing.start(squat)
  expect(editing.initialValues).toEqual(filmed)
  // Another object, as a reloaded list would bring, counts as newer, so its own name is shown.
  editing.start({ ...squat, name: 'Присед со штангой' })
  expect(editing.initialValues?.name).toBe('Присед со штангой')
})
