/*
 * Checks the totals that the summary derives from the sets of all exercises.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import { createSet } from '../sets.fixture'
import WorkoutSummary from './WorkoutSummary.vue'

test('only what was done counts, and only what was lifted is volume', async () => {
  const { container } = await render(WorkoutSummary, {
    props: {
      exerciseNames: ['Жим', 'Ходьба'],
      allSets: {
        press: [
          createSet({ weight: 60, reps: 10 }),
          createSet({ weight: 62.5, reps: 8 }),
          createSet({ weight: 65 }),
        ],
        walk: [createSet({ durationSeconds: 1200 })],
      },
    },
  })
  const figures = [...container.querySelectorAll('dl > div')].map(
    (figure) =>
      `${figure.querySelector('dd')?.textContent} ${figure.querySelector('dt')?.textContent}`,
  )
  // Volume is 60 × 10 + 62.5 × 8 = 1100; the set of 65 has no repetitions and counts nowhere. The
  // walk adds a set but no volume.
  expect(figures).toEqual(['1\u00A0100 кг объём', '3 подхода', '2 упражнения'])
})
