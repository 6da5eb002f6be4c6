/*
 * Checks which control an exercise offers for its video: a player button for an uploaded file, a
 * link for a web address, and none for a text that is no web link.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import { filmedSquat, squat } from '../exercise.fixture'
import OwnExercise from './OwnExercise.vue'

const uploaded = 'Открыть видео упражнения'
/**
 * Contains the other label, so the names found are compared whole.
 */
const linked = 'Открыть видео упражнения в новой вкладке'

test.each([
  [
    'an uploaded video, also beside a link',
    { ...filmedSquat, videoUrl: 'https://a.ru/' },
    uploaded,
  ],
  ['a web page', { ...squat, videoUrl: 'https://a.ru/1' }, linked],
  ['a script', { ...squat, videoUrl: 'javascript:alert(1)' }, null],
  ['something else', { ...squat, videoUrl: 'спросить у Ани' }, null],
])('what opens the video: %s', async (_, exercise, name) => {
  const screen = await render(OwnExercise, { props: { exercise } })
  await screen.getByRole('button', { name: 'Присед' }).click()
  const actions = [...screen.container.querySelectorAll('[aria-label]')]
  const names = actions.map((action) => action.getAttribute('aria-label'))
  // An exact list also rules out a second control when there are both a film and a link.
  expect(names.filter((label) => label?.includes('видео'))).toEqual(name ? [name] : [])
  const link = screen.container.querySelector('a')
  // Without an anchor both sides are `undefined`.
  expect(link?.href).toBe(name === linked ? exercise.videoUrl : undefined)
})
