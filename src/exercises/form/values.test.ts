import { expect, test } from 'vitest'

import { squat } from '../exercise.fixture'
import { createEmptyValues, toCopyValues, toNewExercise } from './values'

test.each([
  [192, 192],
  [195, 192],
])('a copy of a name with %i letters keeps %i of them', (length, kept) => {
  const { name } = toCopyValues({ ...squat, name: 'я'.repeat(length) })
  expect(name).toBe(`${'я'.repeat(kept)} (копия)`)
})

test.each([
  ['url', 'https://a.ru/1', { videoUrl: 'https://a.ru/1', videoKey: null }],
  ['url', '', { videoUrl: null, videoKey: null }],
  ['upload', 'https://a.ru/1', { videoUrl: null, videoKey: 'video/1.mp4' }],
] as const)('only the video of the chosen kind is saved: %s "%s"', (videoMode, videoUrl, video) => {
  const values = { ...createEmptyValues(), videoMode, videoUrl, videoKey: 'video/1.mp4' }
  expect(toNewExercise(values)).toMatchObject({ ...video, description: null, exerciseTypeId: 1 })
})
