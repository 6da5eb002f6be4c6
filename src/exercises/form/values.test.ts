/*
 * Checks the conversions between an exercise, the form's values and the request. They are plain
 * functions, so no screen or service is needed.
 */
import { expect, test } from 'vitest'

import { squat } from '../exercise.fixture'
import { createEmptyValues, findFaults, toCopyValues, toNewExercise } from './values'

// The suffix has 8 characters and a name may have 200, which leaves 192 for the original name.
test.each([
  [192, 192],
  [195, 192],
])('a copy of a name with %i letters keeps %i of them', (length, kept) => {
  const { name } = toCopyValues({ ...squat, name: 'я'.repeat(length) })
  expect(name).toBe(`${'я'.repeat(kept)} (копия)`)
})

test.each([
  ['url', ' rutube.ru/video/1 ', { videoUrl: 'https://rutube.ru/video/1', videoKey: null }],
  ['url', '', { videoUrl: null, videoKey: null }],
  ['upload', 'https://a.ru/1', { videoUrl: null, videoKey: 'video/1.mp4' }],
] as const)('only the video of the chosen kind is saved: %s "%s"', (videoMode, videoUrl, video) => {
  const values = { ...createEmptyValues(), videoMode, videoUrl, videoKey: 'video/1.mp4' }
  expect(findFaults(values)).toEqual({ videoUrl: undefined })
  expect(toNewExercise(values)).toMatchObject({ ...video, description: null, exerciseTypeId: 1 })
})

test.each(['спросить у Ани', 'видео', 'javascript:alert(1)', 'ftp://a.ru/1.mp4', 'anna@mail.ru'])(
  '"%s" is no link',
  (videoUrl) => {
    const values = { ...createEmptyValues(), videoUrl }
    expect(findFaults(values).videoUrl).toBeTruthy()
    // The link isn't saved beside an uploaded video, so a bad text there must not block the form.
    expect(findFaults({ ...values, videoMode: 'upload' }).videoUrl).toBeUndefined()
  },
)

test('texts lose the blanks around them, and cardio its muscle groups', () => {
  const values = { ...createEmptyValues(), name: ' Бег ', description: ' ', muscleGroupIds: [1] }
  expect(toNewExercise(values)).toMatchObject({
    name: 'Бег',
    description: null,
    muscleGroupIds: [1],
  })
  // Type 2 is cardio: the chosen group stays in the form's values but is left out of the request.
  expect(toNewExercise({ ...values, exerciseTypeId: 2 }).muscleGroupIds).toEqual([])
})
