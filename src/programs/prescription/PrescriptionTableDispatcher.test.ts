/*
 * Runs the prescription table in a real browser together with a real editor, so that typing, focus
 * and the resulting values are tested as one. `edit` opens an entry, renders the table and returns
 * the editor, and the tests then compare the fields on the page with the editor's state or with
 * the payload it would save. Strength, mobility and interval exercises are all made from the
 * `benchPress` fixture by changing its type and targets.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h } from 'vue'

import type { ClientFeedbackMode, ProgramDayEntry } from '@/domain/program'
import { IntensityTechnique } from '@/domain/technique'
import { TooltipProvider } from '@/ui/tooltip'

import { benchPress, ownSet } from '../entry.fixture'
import PrescriptionTableDispatcher from './PrescriptionTableDispatcher.vue'
import { usePrescriptionEditor } from './usePrescriptionEditor'

/**
 * Number inputs have the role `spinbutton`. In the strength table their names start with the set's
 * number, as in «Подход 1, вес, кг».
 */
const cell = (name: string) => page.getByRole('spinbutton', { name })

/**
 * Editing starts before rendering, so the table has an entry from its first render. The page and
 * the test share the returned editor, so a later call on it also changes the page.
 */
async function edit(entry: ProgramDayEntry, hasLoads = true, feedbackMode: ClientFeedbackMode = 2) {
  const editor = usePrescriptionEditor()
  editor.startEditing(entry)
  const props = { editor, hasLoads, feedbackMode, isBodyweight: false }
  await render(() => h(TooltipProvider, () => h(PrescriptionTableDispatcher, props)))
  return editor
}

// Mode 1 drops only RPE and RIR. Without loads the weight goes too, and mode 2 no longer brings
// the effort columns back. `toEqual` also fixes the columns' order.
test.each([
  [true, 2, ['№', 'Повт.мин', 'Повт.макс', 'Вес', 'RPE', 'RIR', 'Отдых, с', 'Техника']],
  [true, 1, ['№', 'Повт.мин', 'Повт.макс', 'Вес', 'Отдых, с', 'Техника']],
  [false, 2, ['№', 'Повт.мин', 'Повт.макс', 'Отдых, с', 'Техника']],
] as const)(
  'the columns with loads: %s, with feedback mode %s',
  async (hasLoads, feedbackMode, expected) => {
    await edit(benchPress, hasLoads, feedbackMode)
    const headings = [...document.querySelectorAll('thead th')]
    expect(headings.map((heading) => heading.textContent)).toEqual(expected)
  },
)

test('the two ends of a range correct one another once a field is left', async () => {
  const editor = await edit(benchPress)
  // A function, so that each expectation reads the editor's current sets and not an earlier
  // snapshot.
  const range = () => editor.editIndividualSets.value.map((set) => [set.repsMin, set.repsMax])

  await cell('Подход 1, минимум повторений').fill('15')
  // While the field has the focus, a minimum above the maximum is left alone. Leaving it makes the
  // value typed last win, so 15 to 12 becomes 15 to 15.
  expect(range()[0]).toEqual([15, 12])
  await userEvent.tab()
  expect(range()[0]).toEqual([15, 15])

  // The same rule from the other end: a maximum of 6 pulls the minimum down to 6. Enter leaves the
  // field too, and moves on to the same column of the next set.
  await cell('Подход 2, максимум повторений').fill('6')
  await userEvent.keyboard('{Enter}')
  expect(range()[1]).toEqual([6, 6])
  await expect.element(cell('Подход 3, максимум повторений')).toHaveFocus()

  // An emptied end is null, which can't be out of order, so the maximum of 12 stays.
  await cell('Подход 3, минимум повторений').fill('')
  await userEvent.tab()
  expect(range()[2]).toEqual([null, 12])
})

test('what follows from a technique is not asked for', async () => {
  const { DropSet, MyoReps } = IntensityTechnique
  // The first MyoReps set is the activation set, labelled A. The second finds it among the earlier
  // sets and becomes the mini-set M1, which takes its weight from there and so has no weight
  // field, but keeps its rest. The drop set D1 has no rest field.
  const techniques = [MyoReps, MyoReps, DropSet]
  const sets = techniques.map((intensityTechniqueId, index) =>
    ownSet(index + 1, { intensityTechniqueId }),
  )
  await edit({ ...benchPress, individualSetPrescriptions: sets })
  const rows = [...document.querySelectorAll('tbody tr')]
  expect(rows.map((row) => row.querySelector('th')?.textContent)).toEqual(['A', 'M1', 'D1'])
  await expect.element(cell('Подход 1, вес, кг')).toBeVisible()
  await expect.element(cell('Подход 2, вес, кг')).not.toBeInTheDocument()
  await expect.element(cell('Подход 2, отдых, секунд')).toBeVisible()
  await expect.element(cell('Подход 3, отдых, секунд')).not.toBeInTheDocument()
})

test('a technique is chosen with its usual targets', async () => {
  await edit(benchPress)
  await page.getByRole('combobox', { name: 'Подход 2, техника выполнения' }).click()
  await page.getByRole('option', { name: 'Дроп-сет' }).click()
  // The plan for the technique sees only the weights of earlier sets, and replaces the targets of
  // set 2 alone: set 3 keeps its 80. RPE is filled in because `edit` defaults to mode 2; in other
  // modes `changeTechnique` clears it.
  await expect.element(cell('Подход 2, вес, кг')).toHaveValue('60')
  await expect.element(cell('Подход 2, ощущение RPE')).toHaveValue('10')
  await expect.element(cell('Подход 3, вес, кг')).toHaveValue('80')
})

test('a technique that this version does not know looks plain, and stays until one is chosen', async () => {
  const entry = { ...benchPress, intensityTechniqueId: 9 }
  const editor = await edit(entry)
  // Lists the payload's common technique first, then that of each of the three sets.
  const readSaved = () => {
    const { intensityTechniqueId, individualSetPrescriptions: sets } =
      editor.buildSavePayload(entry)
    return [intensityTechniqueId, ...sets.map((set) => set.intensityTechniqueId)]
  }
  const technique = page.getByRole('combobox', { name: 'Подход 2, техника выполнения' })
  await expect.element(technique).toHaveTextContent('Обычный')
  expect(document.querySelector('tbody th')).toHaveTextContent('1')
  expect(readSaved()).toEqual([9, 9, 9, 9])
  await technique.click()
  await page.getByRole('option', { name: 'Обычный' }).click()
  // Choosing the plain option counts as a change even though the field already showed it. Set 2 is
  // then stored as null, and since the sets no longer agree, the common technique falls back to 0.
  expect(readSaved()).toEqual([0, 9, null, 9])
})

test('a mobility exercise is either held or repeated', async () => {
  const repeated = { ...benchPress, exerciseTypeId: 3 } as const
  const prescription = { ...repeated.prescription, repsMin: null, repsMax: null, holdSeconds: 45 }
  const editor = await edit(repeated)
  await expect.element(cell('Повт. мин')).toBeVisible()
  // Opening the entry again must replace the fields already shown: the repetitions give way to the
  // hold of 45 seconds.
  editor.startEditing({ ...repeated, prescription }) // changed on another device
  await expect.element(cell('Повт. мин')).not.toBeInTheDocument()
  await page.getByRole('button', { name: 'Повторы' }).click()
  // The entry just opened has no range, so 8 and 12 don't come from its own targets. Switching
  // clears the hold, as only one of the two may be set.
  expect(editor.editPrescription.value).toMatchObject({
    holdSeconds: null,
    repsMin: 8,
    repsMax: 12,
  })
  await cell('Повт. мин').fill('14')
  await userEvent.tab()
  await expect.element(cell('Повт. макс')).toHaveValue('14')
  await page.getByRole('button', { name: 'Удержание' }).click()
  // Switching back starts at 30 seconds; the former 45 aren't restored.
  expect(editor.editPrescription.value).toMatchObject({
    holdSeconds: 30,
    repsMin: null,
    repsMax: null,
  })
})

test('there is one interval at least, and rest only between several', async () => {
  const { prescription } = benchPress
  await edit({ ...benchPress, exerciseTypeId: 2, prescription: { ...prescription, sets: 2 } })
  const rest = page.getByRole('group', { name: 'Отдых между интервалами' })
  const fewer = page.getByRole('button', { name: 'Уменьшить число подходов' })
  await expect.element(rest.getByLabelText('Минуты')).toHaveValue('2')
  await fewer.click()
  // The first press goes from 2 to 1, and the second must not go below that.
  await fewer.click()
  await expect.element(page.getByRole('status')).toHaveTextContent('1')
  await expect.element(rest).not.toBeInTheDocument()
  await page.getByRole('button', { name: 'Добавить подход' }).click()
  // Hiding the rest field doesn't discard its value: it shows 2 minutes again with the second
  // interval.
  await expect.element(rest.getByLabelText('Минуты')).toHaveValue('2')
})
