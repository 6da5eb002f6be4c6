/*
 * Drives the editor of an exercise's alternatives in a real browser, with the API's methods spied
 * on. `show` mounts it with the scope it needs and opens the list of alternatives; from there the
 * tests type into the prescription fields or promote an alternative, then check both what the
 * trainer sees and what would be sent. Failed saves, refused input and cancelled questions must
 * send nothing more and lose nothing typed.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import type { AllowedSubstitution, AssignedProgram } from '@/domain/program'
import { ConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'
import { TooltipProvider } from '@/ui/tooltip'

import { programsApi } from '../api'
import { useClientProgramScope } from '../dayEditor/programScopes'
import { provideDayEditorScope } from '../dayEditor/scope'
import { benchPress, dumbbellPress } from '../entry.fixture'
import { clientPlans, templatePlans, type PlanScope } from '../plans'
import ExerciseSubstitutionsEditor from './ExerciseSubstitutionsEditor.vue'

/**
 * The list of days can stay empty, as the editor gets its entry and the day's id as props.
 */
const program: AssignedProgram = {
  id: 'program',
  name: 'Сила',
  split: 'Full Body',
  clientFeedbackModeId: 2,
  scheduleModeId: 1,
  trainingDays: [],
  clientId: 'client',
  status: 'Active',
  duration: { startDate: '2027-01-04', endDate: '2027-03-28', weeks: 12 },
  completionRate: { completedDays: 0 },
  trainerComments: [],
  allowClientAdHocSubstitutions: false,
  clientAdHocSubstitutionFeatureAvailable: false,
  concurrencyVersion: 1,
}
/**
 * The ids in the order in which the API's methods take them: program, day, entry, alternative.
 */
const path = ['program', 'day', benchPress.id, dumbbellPress.id] as const
const button = (name: string) => page.getByRole('button', { name })

/**
 * The scope is provided from a component's setup, so that the editor below can receive it. `plans`
 * is spread last and therefore replaces fields of the same name from the client program's scope,
 * which lets one helper serve templates too. `ConfirmDialog` is rendered next to the editor
 * because the questions appear there.
 */
async function show(alternative: AllowedSubstitution, plans: PlanScope = clientPlans) {
  const entry = { ...benchPress, allowedSubstitutions: [alternative] }
  const Editor = defineComponent(() => {
    provideDayEditorScope({ ...useClientProgramScope(ref(program)), ...plans })
    const editor = () => h(ExerciseSubstitutionsEditor, { entry, dayId: 'day' })
    return () => h(TooltipProvider, () => [editor(), h(ConfirmDialog)])
  })
  await render(Editor, { global: { plugins: [VueQueryPlugin] } })
  await button('Альтернативы').click()
}

test('the fields stay with what was typed until it is saved', async () => {
  const save = vi.spyOn(programsApi, 'updateExerciseSubstitutionPrescription')
  const success = vi.spyOn(toast, 'success')
  await show(dumbbellPress)
  await button('Переопределить предписание').click()
  const weight = page.getByRole('spinbutton', { name: 'Подход 1, вес, кг' })
  await expect.element(weight).toHaveValue('80')
  await weight.fill('32')

  // Fails the first save alone. A field that fell back to the stored 80 instead of keeping 32
  // would be noticed here.
  save.mockRejectedValueOnce(new Error('No connection'))
  await button('Сохранить').click()
  await expect.element(button('Сохранить')).toBeEnabled()
  await expect.element(weight).toHaveValue('32')
  expect(success).not.toHaveBeenCalled()

  save.mockResolvedValueOnce()
  await button('Сохранить').click()
  await expect.element(weight).not.toBeInTheDocument()
  // The whole prescription is sent, with its three sets, although just the weight was changed.
  expect(save).toHaveBeenLastCalledWith(...path, expect.objectContaining({ sets: 3, weight: 32 }))
  expect(success).toHaveBeenCalledWith('Предписание альтернативы обновлено')
})

// '6-8' isn't a number, and 6000 lies outside 1 to 1000, so each has its own message.
test.each([
  ['6-8', 'Введите число'],
  ['6000', 'От 1 до 1000'],
])('%s is refused at its cell, what comes with its unit is understood', async (typed, refusal) => {
  const save = vi.spyOn(programsApi, 'updateExerciseSubstitutionPrescription').mockResolvedValue()
  await show(dumbbellPress)
  await button('Переопределить предписание').click()
  const fewest = page.getByRole('spinbutton', { name: 'Подход 1, минимум повторений' })
  // The comma and the unit must be understood: '82,5 кг' becomes 82.5, and '2:30' becomes 150
  // seconds.
  await page.getByRole('spinbutton', { name: 'Подход 1, вес, кг' }).fill('82,5 кг')
  await page.getByRole('spinbutton', { name: 'Подход 1, отдых' }).fill('2:30')
  await fewest.fill(typed)
  await button('Сохранить').click()
  // The refused cell gets the focus, though it isn't the first one filled, and its message is tied
  // to it for screen readers. One bad cell holds back the whole save.
  await expect.element(fewest).toHaveFocus()
  await expect.element(fewest).toHaveAccessibleDescription(refusal)
  expect(save).not.toHaveBeenCalled()

  await fewest.fill('6')
  // Ctrl+Enter must save as the button does, with the focus still in the cell.
  await userEvent.keyboard('{Control>}{Enter}{/Control}')
  await expect.element(fewest).not.toBeInTheDocument()
  const understood = { repsMin: 6, repsMax: 12, weight: 82.5, restSeconds: 150 }
  // The prescription is the fifth argument, after the four ids. `repsMax` was not typed here, so
  // 12 shows that untouched values are kept.
  expect(save.mock.lastCall?.[4].individualSetPrescriptions[0]).toMatchObject(understood)
})

test('a mobility exercise without its time is asked for it, and stays one that is held', async () => {
  const save = vi.spyOn(programsApi, 'updateExerciseSubstitutionPrescription').mockResolvedValue()
  await show({ ...dumbbellPress, exerciseTypeId: 3 })
  await button('Переопределить предписание').click()
  const time = page.getByRole('group', { name: 'Удержание' })
  await time.getByLabelText('Секунды').fill('')
  await button('Сохранить').click()
  // The seconds were emptied, but the focus goes to the minutes, where entering a time begins.
  await expect.element(time.getByLabelText('Минуты')).toHaveFocus()
  await expect.element(time).toHaveTextContent('Укажите время')
  expect(save).not.toHaveBeenCalled()

  await time.getByLabelText('Секунды').fill('45')
  await button('Сохранить').click()
  await expect.element(time).not.toBeInTheDocument()
  // Looks for the prescription among all the arguments of the call, whatever its position.
  expect(save.mock.lastCall).toContainEqual(expect.objectContaining({ holdSeconds: 45 }))
})

// The type is all that differs from the fixture, and opening the fields is enough to show the 20
// minutes; nothing needs to be saved first.
test('an alternative of another type begins with what is usual for it', async () => {
  await show({ ...dumbbellPress, exerciseTypeId: 2 })
  await button('Переопределить предписание').click()
  const duration = page.getByRole('group', { name: 'Длительность' })
  await expect.element(duration.getByLabelText('Минуты')).toHaveValue('20')
})

test.each([
  ['в программе клиента', clientPlans],
  ['в шаблоне', templatePlans],
])('it becomes the main exercise after a yes: %s', async (place, plans) => {
  // Spies on the API of the scope under test, so both rows prove that the request goes to the
  // right kind of plan.
  const promote = vi.spyOn(plans.api, 'promoteExerciseSubstitution').mockResolvedValue()
  await show(dumbbellPress, plans)
  await button('Сделать основным').click()
  const question = page.getByRole('alertdialog')
  await expect
    .element(question)
    .toHaveTextContent(`"Жим гантелей" станет основным упражнением ${place}.`)
  await question.getByRole('button', { name: 'Отмена' }).click()
  await expect.element(question).not.toBeInTheDocument()
  expect(promote).not.toHaveBeenCalled()

  await button('Сделать основным').click()
  await question.getByRole('button', { name: 'Сделать основным' }).click()
  // Polls because the request follows the answer asynchronously. Comparing the whole list of calls
  // also proves that there was exactly one, with the four ids and nothing else.
  await expect.poll(() => promote.mock.calls).toEqual([[...path]])
})
