/*
 * Checks how a recorded set becomes one line of text: the exercise type picks the figures, and the
 * feedback mode picks between difficulty and RPE with RIR.
 */
import { expect, test } from 'vitest'

import type { IntroSet } from './client'
import { formatIntroSetSummary } from './introSet'

/**
 * Fields have to be null rather than absent: only null is skipped, and undefined would come out as
 * "NaN".
 */
const nothing = {
  weight: null,
  reps: null,
  rpe: null,
  rir: null,
  durationSeconds: null,
  distanceMeters: null,
  avgHr: null,
  maxHr: null,
  holdSeconds: null,
  difficulty: null,
  feedbackModeId: null,
}
const strength = { weight: 62.5, reps: 8, difficulty: 3, rpe: 8.5, rir: 2 }
const run = { durationSeconds: 1200, distanceMeters: 3000, avgHr: 140, maxHr: 165 }

// A weight or RIR of 0 is still shown, since blanks are filtered out after the figures have become
// texts.
test.each<[number, Partial<IntroSet>, string]>([
  [1, { ...strength, feedbackModeId: 1 }, '62.5 кг · 8 повт. · тяжесть 3/5'],
  [1, { ...strength, feedbackModeId: 2 }, '62.5 кг · 8 повт. · RPE 8.5 · RIR 2'],
  [1, strength, '62.5 кг · 8 повт. · RPE 8.5 · RIR 2'],
  [1, { weight: 0, reps: 15, rir: 0 }, '0 кг · 15 повт. · RIR 0'],
  [2, run, '1200 сек · 3000 м · ср. 140 · макс. 165'],
  [2, { durationSeconds: 600, difficulty: 2, feedbackModeId: 1 }, '600 сек · тяжесть 2/5'],
  [3, { holdSeconds: 30, reps: 2 }, '30 сек удерж. · 2 повт.'],
  [3, {}, 'Без данных'],
])('a set of an exercise of type %i with %o reads "%s"', (exerciseTypeId, set, summary) => {
  expect(formatIntroSetSummary(exerciseTypeId, { ...nothing, ...set })).toBe(summary)
})
