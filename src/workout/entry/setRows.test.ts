/*
 * The set row and the two group components are mounted in a browser, filled in through their
 * labelled fields, and judged by what they emit. A row sends its whole entry as positional
 * arguments on each change, so the tests check the untouched values along with the edited one.
 * Groups pass the same entry on with the set's index, counted from 0, in front.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { ExerciseType } from '@/domain/exercise'
import { IntensityTechnique } from '@/domain/technique'

import { createSet } from '../sets.fixture'
import DropSetRecordingGroup from './DropSetRecordingGroup.vue'
import MyoRepsRecordingGroup from './MyoRepsRecordingGroup.vue'
import SetEntryRow from './SetEntryRow.vue'

/**
 * One mock takes the saves of all three exercise types, so the meaning of each position follows
 * from the type being tested: the second value is repetitions for strength and mobility, but the
 * average pulse for cardio.
 */
const onSave = vi.fn<(...entry: unknown[]) => void>()
const field = (name: string) => page.getByRole('textbox', { name, exact: true })
const button = (name: string) => page.getByRole('button', { name, exact: true })
const scale = page.getByRole('slider')

const open = (props: Partial<InstanceType<typeof SetEntryRow>['$props']>) =>
  render(SetEntryRow, {
    props: { setNumber: 1, onSave, onSaveCardio: onSave, onSaveMobility: onSave, ...props },
  })

// `rests` is the text after the field is left; the remaining keys are the values expected to
// differ from `before`. Text that holds no number leaves the saved value alone: `x` keeps the RPE
// at 9.
test.each([
  { name: 'вес, кг', typed: '82,5', weight: 82.5, rests: '82,5' },
  { name: 'вес, кг', typed: '80 кг', weight: 80, rests: '80' },
  { name: 'RPE', typed: '7,5', rpe: 7.5, rests: '7,5' },
  { name: 'RPE', typed: 'x', rpe: 9, rests: 'x' },
])('$typed in the field "$name"', async ({ name, typed, rests, ...changed }) => {
  const before = { weight: 60, reps: 10, rpe: 9, rir: 2, difficulty: null }
  const { weight, reps, rpe, rir } = before
  await open({
    defaultWeight: weight,
    defaultReps: reps,
    defaultRpe: rpe,
    defaultRir: rir,
    showRpe: true,
    showRir: true,
  })
  const input = field(`Подход 1, ${name}`)
  await input.click() // selects the old value, so that typing replaces it
  await userEvent.keyboard(typed)
  await expect.element(input).toHaveValue(typed)
  // Every keystroke saves: four times for `82,5`, five for `80 кг`.
  expect(onSave).toHaveBeenCalledTimes(typed.length)
  // Relies on the key order of `before`, which is that of `StrengthEntry`; spreading `changed`
  // over it replaces values without moving them.
  expect(onSave.mock.lastCall).toEqual(Object.values({ ...before, ...changed }))
  // The text is tidied only on leaving, so that `80 кг` isn't altered under the cursor but ends as
  // `80`.
  await userEvent.tab()
  await expect.element(input).toHaveValue(rests)
})

test('a set without repetitions has nothing to rate', async () => {
  await open({ defaultWeight: 60, defaultReps: 8, defaultDifficulty: 4, showDifficulty: true })
  await field('Подход 1, повторения').fill('')
  // Emptied repetitions are sent as 0, since their place in the entry can't be null, and the
  // rating of 4 is dropped with them.
  expect(onSave.mock.calls).toEqual([[60, 0, null, null, null]])
  await expect.element(scale).toHaveAttribute('aria-disabled', 'true')
})

test('cardio is rated by what was covered, not by the pulse', async () => {
  const cardio = { exerciseTypeId: ExerciseType.Cardio, showDifficulty: true }
  await open({ ...cardio, defaultDistanceMeters: 950, defaultDifficulty: 2 })
  await field('Подход 1, дистанция, м').fill('')
  // The distance was all that had been covered, so the rating of 2 goes with it.
  expect(onSave.mock.lastCall).toEqual([null, null, null, null, null, null])
  await field('Подход 1, максимальный пульс').fill('141')
  // A pulse is saved in the third place but doesn't make the set ratable.
  expect(onSave.mock.lastCall).toEqual([null, null, 141, null, null, null])
  await expect.element(scale).toHaveAttribute('aria-disabled', 'true')
})

test('a prescribed hold is done with one press, and corrected by its time', async () => {
  await open({ exerciseTypeId: ExerciseType.Mobility, targetHoldSeconds: 45 })
  await button('Сделал').click()
  expect(onSave.mock.lastCall).toEqual([45, null, null])
  const seconds = page.getByLabelText('Секунды')
  await seconds.click()
  await userEvent.keyboard('50')
  expect(onSave.mock.lastCall).toEqual([50, null, null])
  await seconds.fill('')
  // While the field is being edited, empty means the prescribed 45 seconds. Leaving it empty takes
  // the set back: the button returns and null is saved.
  expect(onSave.mock.lastCall).toEqual([45, null, null])
  await userEvent.tab()
  await expect.element(button('Сделал')).toBeVisible()
  expect(onSave.mock.lastCall).toEqual([null, null, null])
})

test('without a prescription one says whether one holds or repeats', async () => {
  await open({ exerciseTypeId: ExerciseType.Mobility, manualEntry: true, defaultHoldSeconds: 30 })
  await button('Удержание').click()
  // Seconds were already chosen because of the 30 given, so pressing that choice changes nothing.
  expect(onSave).not.toHaveBeenCalled()
  await button('Повторения').click()
  // Switching discards the 30 seconds, so that a set never has both a hold and repetitions.
  expect(onSave.mock.lastCall).toEqual([null, null, null])
  await field('Количество повторений').fill('12')
  expect(onSave.mock.lastCall).toEqual([null, 12, null])
})

const toSets = (count: number) =>
  Array.from({ length: count }, (_, index) => createSet({ setNumber: index + 1, weight: 20 }))

// `removable` lists set numbers from 1. A lone set can't be removed, and in a myo-reps series the
// activation set can't be either.
test.each([
  { group: DropSetRecordingGroup, sets: 1, labels: ['Рабоч.'], removable: [] },
  { group: DropSetRecordingGroup, sets: 3, labels: ['Рабоч.', 'D1', 'D2'], removable: [1, 2, 3] },
  { group: MyoRepsRecordingGroup, sets: 1, labels: ['A'], removable: [] },
  { group: MyoRepsRecordingGroup, sets: 3, labels: ['A', 'M1', 'M2'], removable: [2, 3] },
])('$labels', async ({ group, sets, labels, removable }) => {
  const onRemove = vi.fn<(index: number) => void>()
  await render(group, {
    props: {
      sets: toSets(sets),
      canRemove: sets > 1,
      getSetPrescription: () => ({ restSeconds: 90 }),
      // Both groups get the same technique, so the A and M labels must come from the group itself.
      getSetTechniqueId: () => IntensityTechnique.DropSet,
      onSave,
      onRemove,
    },
  })
  for (const label of labels) {
    await expect.element(button(`Техника подхода ${label}`)).toBeVisible()
  }
  await field(`Подход ${sets}, повторения`).fill('6')
  // With three sets the last row reports index 2, then its weight of 20 and the new 6 repetitions.
  expect(onSave.mock.lastCall).toEqual([sets - 1, 20, 6, null, null, null])
  const removeButtons = page.getByRole('button', { name: /^Удалить подход/ })
  expect(removeButtons.elements()).toHaveLength(removable.length)
  // The mock removes nothing, so the rows keep their numbers and can be clicked one after another.
  for (const number of removable) await button(`Удалить подход ${number}`).click()
  // Numbers 2 and 3 arrive as indexes 1 and 2.
  expect(onRemove.mock.calls.flat()).toEqual(removable.map((number) => number - 1))
})
