/*
 * Follows the last time's result of an exercise from choice to display. The table of cases picks
 * one result out of a list with a plain function, the next test loads results for several entries
 * through a composable and a fake fetch, and the last reads the text of the rendered sets.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { ref } from 'vue'

import { SetFeedbackMode, type WorkoutResult } from '@/domain/workout'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { createSet } from '../sets.fixture'
import { pickPreviousResult } from './pickPreviousResult'
import PreviousResults from './PreviousResults.vue'
import { useEffectivePreviousResults } from './useEffectivePreviousResults'

/**
 * `performedExercise` is null by default, which counts as the program's own exercise having been
 * done.
 */
const result = (id: string, changes: Partial<WorkoutResult> = {}): WorkoutResult => ({
  id,
  exerciseEntryId: 'press',
  recordedDate: '2026-04-09',
  recordedBy: 'Анна',
  status: 'Completed',
  sets: [],
  note: null,
  feedback: null,
  createdOnUtc: '2026-04-09T18:00:00Z',
  modifiedOnUtc: null,
  isDeload: false,
  deloadReasonId: null,
  attachments: [],
  performedExercise: null,
  substitutionReason: null,
  ...changes,
})

const instead = (exerciseId: string): Partial<WorkoutResult> => ({
  performedExercise: {
    exerciseId,
    exerciseName: 'Жим в тренажёре',
    exerciseTypeId: 1,
    exerciseTypeName: 'Силовое',
    muscleGroups: [],
    equipmentTypeId: 3,
    equipmentTypeName: null,
    description: null,
    videoUrl: null,
    videoKey: null,
  },
})

const SOON_AFTER = { createdOnUtc: '2026-04-09T18:05:00Z' }

// Day, time of creation and id decide in this order: `a` wins by its 18:05 although `b` has the
// greater id, and at equal times `b` wins. A result of the very day being recorded is left out,
// since the date must be earlier.
test.each<[string, WorkoutResult[], string | undefined, string | undefined]>([
  ['the latest of a day', [result('b'), result('a', SOON_AFTER)], undefined, 'a'],
  ['of one moment the last by its id', [result('b'), result('a')], undefined, 'b'],
  ['not today’s', [result('a', { recordedDate: '2026-04-16' })], undefined, undefined],
  ['not one that was skipped', [result('a', { status: 'Skipped' })], undefined, undefined],
  ['not a replacement', [result('a', instead('machine'))], undefined, undefined],
  ['the replacement itself', [result('b'), result('a', instead('machine'))], 'machine', 'a'],
])('%s', (_, results, targetExerciseId, expected) => {
  const criteria = { exerciseEntryId: 'press', originalExerciseId: 'barbell', targetExerciseId }
  const picked = pickPreviousResult(results, { ...criteria, beforeDate: '2026-04-16' })
  expect(picked?.id).toBe(expected)
})

test('a replacement brings its own last time, and never that of what it replaces', async () => {
  await startFakeService()
  // Each result gets the id of the exercise asked for, so the ids below tell which fetch they come
  // from. `rope` fails, to show that one failure leaves the other entries alone.
  const fetchPrevious = vi.fn<(...ids: string[]) => Promise<WorkoutResult | null>>(
    (_entry, _program, _date, exerciseId) =>
      exerciseId === 'rope'
        ? Promise.reject(new Error('500'))
        : Promise.resolve(result(exerciseId ?? '')),
  )
  const targetExerciseIds = ref<Record<string, string>>({})
  const { result: previous } = await openScreen(() =>
    useEffectivePreviousResults({
      scopeKey: 'client',
      programId: 'p',
      beforeDate: '2026-04-16',
      entries: [
        { id: 'press', originalExerciseId: 'barbell' },
        { id: 'cardio', originalExerciseId: 'rope' },
        { id: 'unknown' },
      ],
      targetExerciseIds,
      fetchPrevious,
    }),
  )
  const ids = () =>
    Object.entries(previous.byEntry.value).map(([entry, found]) => [entry, found?.id])
  const others = [
    ['cardio', undefined],
    ['unknown', undefined],
  ]
  await vi.waitFor(() => expect(ids()).toEqual([['press', 'barbell'], ...others]))

  targetExerciseIds.value = { press: 'machine' }
  // Checked at once, without waiting: the barbell's result has to be gone before that of the
  // machine arrives, or it would pass for the replacement's.
  expect(ids()).toEqual([['press', undefined], ...others])
  await vi.waitFor(() => expect(ids()).toEqual([['press', 'machine'], ...others]))
  // `unknown` has no exercise to ask for and is never fetched. The failed `rope` isn't tried
  // again, and a new target for `press` fetches that entry alone.
  expect(fetchPrevious.mock.calls.map(([entry, , , exerciseId]) => [entry, exerciseId])).toEqual([
    ['press', 'barbell'],
    ['cardio', 'rope'],
    ['press', 'machine'],
  ])
})

test('last time’s sets are named by their technique and rated as they were then', async () => {
  const simple = { difficulty: 4, rpe: 8, feedbackModeId: SetFeedbackMode.Simple }
  const techniques = [1, 1, 0, 2, 2, 2] as const
  const efforts = [simple, { rpe: 8.5, rir: 0 }, { rpe: 0 }, {}, {}, {}]
  // `index && 20` gives the first set a weight of 0, which has to be shown as ×8 without a number
  // before it.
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
  // The first set shows its difficulty and not its RPE of 8, because it was rated in the simple
  // mode. An RIR of 0 is shown, an RPE of 0 isn't. The numbering of labels follows the technique,
  // and the set without one gets none.
  expect(container.textContent).toMatch(
    /D1: ×8\s*4 · тяжело\s*D2: 20×8\s*@8.5 RIR0\s*20×8\s*A: 20×8\s*M1: 20×8\s*M2: 20×8/,
  )
})
