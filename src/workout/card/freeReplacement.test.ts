/*
 * Runs the exercise card in a browser and checks how it treats a freely chosen replacement, taken
 * by a trainer from the library or by a client through the page around the card. The client's
 * choice lives outside the card: it asks for one or for its removal through callbacks, and the
 * test plays the page by rerendering with another `clientAdHocSelection`. What is recorded is read
 * from the last call of the spies.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'

import { createAppQueryClient } from '@/core/queryClient'
import { ExerciseType } from '@/domain/exercise'
import type { SubstitutionSelection, WorkoutResultChange } from '@/domain/workout'
import { benchPress, dumbbellPress } from '@/programs/entry.fixture'
import { startFakeService } from '@/testing/fakeService'

import ExerciseCard from '../ExerciseCard.vue'
import { createResult, createSet } from '../sets.fixture'
import { toPerformedExercise } from './effectiveEntry'

/**
 * Locators search anew at each use, so those made here, before any card exists, also find the
 * fields that a rerender replaces.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const field = (name: string) => page.getByLabelText(name, { exact: true })
const weight = field('Подход 1, вес, кг')
const distance = field('Подход 1, дистанция, м')

/**
 * Built from the dumbbell press but turned into cardio, so that strength sets can't be carried
 * over to it. Tests that need the same type swap only `performedExercise`.
 */
const rowing: SubstitutionSelection = {
  adHocSystemExerciseId: 'rowing',
  substitutionReason: 'Занято',
  performedExercise: {
    ...toPerformedExercise(dumbbellPress),
    exerciseId: 'rowing',
    exerciseName: 'Гребля',
    exerciseTypeId: ExerciseType.Cardio,
  },
}

/**
 * The spies are shared by all tests, so checks such as `toHaveBeenCalledOnce` and
 * `not.toHaveBeenCalled` hold only while earlier calls are cleared between tests.
 */
const on = {
  onSetsChanged: vi.fn<(sets: unknown[]) => void>(),
  onSubstitutionChanged: vi.fn<(selection: unknown) => void>(),
  onQuickComplete: vi.fn<(...recorded: unknown[]) => void>(),
  onRequestAdHocSubstitution: vi.fn<() => void>(),
  onClearAdHocSubstitution: vi.fn<() => void>(),
}
const updateResult = vi.fn<(change: WorkoutResultChange) => Promise<boolean>>()

type Props = Partial<InstanceType<typeof ExerciseCard>['$props']>
/**
 * Given props come last and so win over the defaults. A new query client for each card keeps
 * cached answers of one test out of the next.
 */
const open = (props: Props) =>
  render(ExerciseCard, {
    props: { exercise: benchPress, allowAdHocSubstitution: true, updateResult, ...on, ...props },
    global: { plugins: [[VueQueryPlugin, { queryClient: createAppQueryClient() }]] },
  })

test('a trainer takes an exercise that the entry does not offer yet', async () => {
  const { exerciseId, exerciseName, ...details } = toPerformedExercise(dumbbellPress)
  // The trainer's exercise names `copied` as its source in the base, which lets the test see that
  // the base's own `copied` isn't offered a second time.
  const own = { ...details, id: exerciseId, name: exerciseName, systemExerciseId: 'copied' }
  await startFakeService(({ url }) => ({
    items: url.includes('system-exercises')
      ? [{ ...own, id: 'copied', name: 'Жим гантелей (база)' }]
      : [own, { ...own, id: 'main', name: 'Сам жим' }],
    totalCount: 2,
  }))
  // Makes `main` the exercise being replaced, so that it must not be offered as its own
  // replacement.
  await open({ exercise: { ...benchPress, originalExerciseId: 'main' } })
  await button('Альтернативы').click()
  await button('Выбрать из библиотеки Любое упражнение тренера или базы').click()
  const offered = page.getByRole('dialog').getByRole('listitem')
  // The locator has to match a single element, so this also proves that one of the three answered
  // items is left.
  await expect.element(offered).toHaveTextContent(/^Жим гантелей\s*Силовое · Штанга$/)
  await offered.getByRole('button').click()
  await expect.element(field('Причина замены')).toHaveFocus()
  await field('Причина замены').fill('Так безопаснее')
  await button('Выполнено').click()
  const selection = {
    adHocExerciseId: exerciseId,
    substitutionReason: 'Так безопаснее',
    performedExercise: toPerformedExercise(dumbbellPress),
  }
  expect(on.onSubstitutionChanged.mock.lastCall).toEqual([selection])
  // The same selection has to arrive on both ways: with the change itself and as the second
  // argument on completion.
  expect(on.onQuickComplete.mock.lastCall?.[1]).toEqual(selection)
})

test('what a client does of another type begins empty, and goes with its values', async () => {
  const { rerender } = await open({ clientAdHocMode: true })
  await weight.fill('95')
  await button('Выбрать другое упражнение').click()
  expect(on.onRequestAdHocSubstitution).toHaveBeenCalledOnce()

  // Plays the page's answer to the request: the card shows the replacement only once the prop
  // brings it.
  await rerender({ clientAdHocSelection: rowing })
  await expect.element(page.getByText('Новый тип — заполните результат вручную')).toBeVisible()
  // Nothing is prefilled for the new type, so there is nothing to record until a distance is
  // typed.
  await expect.element(button('Записать')).toBeDisabled()
  await distance.fill('2000')
  await button('Записать').click()
  expect(on.onQuickComplete.mock.lastCall).toEqual([
    undefined,
    rowing,
    [createSet({ distanceMeters: 2000 })],
  ])

  await button('Вернуть основное').click()
  expect(on.onClearAdHocSubstitution).toHaveBeenCalledOnce()
  await expect.element(distance).toHaveValue('2000') // kept, since the page may still ask to confirm
  // Only now does the page let go of the choice, and the planned 80 comes back instead of the 95
  // typed at first.
  await rerender({ clientAdHocSelection: null })
  await expect.element(weight).toHaveValue('80')
  expect(on.onSetsChanged.mock.lastCall?.[0]).toEqual([])
  // This callback serves the trainer's replacements; a client's choice must not pass through it.
  expect(on.onSubstitutionChanged).not.toHaveBeenCalled()
})

test('another exercise of the same type keeps the sets that were typed', async () => {
  const { rerender } = await open({ clientAdHocMode: true })
  await weight.fill('95')
  const performedExercise = toPerformedExercise(dumbbellPress)
  // Both presses are strength exercises, so the typed 95 has to outlive the change and not fall
  // back to the planned 80.
  await rerender({ clientAdHocSelection: { ...rowing, performedExercise } })
  await expect.element(page.getByRole('heading', { name: 'Жим гантелей' })).toBeVisible()
  await expect.element(weight).toHaveValue('95')
})

test('a free choice that is allowed no more goes, also when it came back with the page', async () => {
  // The replacement comes in twice, as the page's selection and as the initial one, and dropping
  // the first must not let the second reappear.
  const { rerender } = await open({
    clientAdHocMode: true,
    clientAdHocSelection: rowing,
    initialSubstitution: rowing,
    initialSets: [createSet({ distanceMeters: 2000 })],
  })
  await expect.element(distance).toHaveValue('2000')
  await rerender({
    allowAdHocSubstitution: false,
    clientAdHocMode: false,
    clientAdHocSelection: null,
  })
  await expect.element(page.getByRole('heading', { name: benchPress.exerciseName })).toBeVisible()
  await expect.element(weight).toHaveValue('80')
  await button('Выполнено').click()
  // Null as the second argument means that the result is recorded without a replacement.
  expect(on.onQuickComplete.mock.lastCall?.[1]).toBeNull()
})

test('typed sets stay when the trainer offers alternatives in place of a free choice', async () => {
  const performedExercise = toPerformedExercise(dumbbellPress)
  const clientAdHocSelection = { ...rowing, performedExercise }
  const { rerender } = await open({ clientAdHocMode: true, clientAdHocSelection })
  await weight.fill('95')
  // The entry and the selection change in one rerender. The exercise goes back to the bench press,
  // but the type stays the same, and with it the typed 95.
  await rerender({
    exercise: { ...benchPress, allowedSubstitutions: [dumbbellPress] },
    allowAdHocSubstitution: false,
    clientAdHocMode: false,
    clientAdHocSelection: null,
  })
  await expect.element(page.getByRole('heading', { name: benchPress.exerciseName })).toBeVisible()
  await expect.element(weight).toHaveValue('95')
})

test('a trainer chooses nothing else while a replacement is on its way', async () => {
  const { rerender } = await open({ initialSubstitution: rowing })
  // Opened before the sending starts, so that the last check shows the choices going away and not
  // merely never having been there.
  await button('Замена').click()
  await rerender({ directOperationState: 'submitting' })
  await expect.element(button('Замена')).toBeDisabled()
  await expect.element(field('Причина замены')).toBeDisabled()
  expect(page.getByText('Основное упражнение').elements()).toEqual([])
})

test('nothing changes while a replacement is on its way', async () => {
  const { rerender } = await open({
    clientAdHocMode: true,
    clientAdHocSelection: rowing,
    initialSets: [createSet({ distanceMeters: 2000 })],
    directOperationState: 'unknown',
  })
  await expect.element(page.getByRole('status')).toHaveTextContent('Повторная отправка')
  for (const name of ['Выбрать другое упражнение', 'Вернуть основное', 'Записать', 'Пропуск']) {
    await expect.element(button(name)).toBeDisabled()
  }
  // The field isn't disabled itself; an `inert` ancestor keeps it from being edited. The typed
  // distance therefore stays in place and is there again when the state is cleared.
  expect(distance.element().closest('[inert]')).not.toBeNull()
  await rerender({ directOperationState: null })
  await expect.element(distance).toHaveValue('2000')
  await expect.element(button('Записать')).toBeEnabled()
})

test('a correction of a free choice leaves the choice alone', async () => {
  updateResult.mockResolvedValue(true)
  const todayResult = createResult({
    ...rowing,
    substitutionOrigin: 'ClientAdHoc',
    sets: [createSet({ distanceMeters: 2000 })],
  })
  const onDelete = vi.fn<() => void>()
  await open({ clientAdHocMode: true, isComplete: true, todayResult, canDelete: true, onDelete })
  const remove = button('Удалить результат и выбрать другое упражнение')
  await remove.click()
  await button('Изменить').click()
  // Clicked once in the finished view and once while correcting: the way to another exercise is
  // deletion in both, hence two calls.
  await remove.click()
  expect(onDelete).toHaveBeenCalledTimes(2)
  // `elements()` gives an empty list for what isn't there, where `element()` would throw.
  expect(button('Вернуть основное').elements()).toEqual([])
  expect(button('Выбрать другое упражнение').elements()).toEqual([])
  await distance.fill('2500')
  await button('Сохранить').click()
  const sets = [createSet({ distanceMeters: 2500 })]
  expect(updateResult.mock.lastCall).toMatchObject([{ sets, note: '' }])
})
