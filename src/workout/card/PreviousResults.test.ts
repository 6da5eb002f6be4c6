/*
 * Renders sets of an earlier workout and checks the text of their technique labels, loads and
 * effort ratings.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import { SetFeedbackMode } from '@/domain/workout'

import { createSet } from '../sets.fixture'
import PreviousResults from './PreviousResults.vue'

test('last time’s sets are named by their technique and rated as they were then', async () => {
  const simple = { difficulty: 4, rpe: 8, feedbackModeId: SetFeedbackMode.Simple }
  // Technique 1 numbers its sets D1 and D2, 0 has no label, and the three sets of 2 become A, M1
  // and M2.
  const techniques = [1, 1, 0, 2, 2, 2] as const
  // The simple set shows its difficulty instead of its RPE of 8, and an RPE of 0 shows nothing.
  const efforts = [simple, { rpe: 8.5, rir: 0 }, { rpe: 0 }, {}, {}, {}]
  const { container } = await render(PreviousResults, {
    props: {
      sets: efforts.map((effort, index) =>
        createSet({ setNumber: index + 1, weight: index && 20, reps: 8, ...effort }),
      ),
      individualTechniques: techniques.map((techniqueId, index) => ({
        setNumber: index + 1,
        techniqueId,
      })),
      showRpe: true,
      showRir: true,
    },
  })
  expect(container.textContent).toMatch(
    /D1: ×8\s*4 · тяжело\s*D2: 20×8\s*@8.5 RIR0\s*20×8\s*A: 20×8\s*M1: 20×8\s*M2: 20×8/,
  )
})
