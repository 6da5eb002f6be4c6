/*
 * Runs the substitution dialog in a browser against a fake service and checks what the client sees
 * and what reaches onSelect. The helper open() mounts it in a small parent that owns the open
 * state, next to the confirmation dialog and the toaster, because the question about the type and
 * the refusal appear in those. A test that needs another reply sets answer before it calls open(),
 * and the other tests get the two candidates from beforeEach.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref } from 'vue'

import { markServerDegraded } from '@/core/connectivity'
import { createAppQueryClient } from '@/core/queryClient'
import { ExerciseType } from '@/domain/exercise'
import type { SubstitutionCandidate } from '@/domain/workout'
import { benchPress } from '@/programs/entry.fixture'
import { startFakeService } from '@/testing/fakeService'
import AppToaster from '@/ui/AppToaster.vue'
import { ConfirmDialog } from '@/ui/confirm'

import ClientAdHocSubstitutionDialog from './ClientAdHocSubstitutionDialog.vue'
import { pickFromLibrary } from './libraryPick'

const details = {
  exerciseTypeName: 'Силовое',
  muscleGroups: [],
  equipmentTypeId: null,
  equipmentTypeName: null,
  description: null,
  videoUrl: null,
}
/**
 * Cardio and from the base library, so choosing it changes the type of a strength exercise and the
 * pick carries adHocSystemExerciseId.
 */
const rowing: SubstitutionCandidate = {
  ...details,
  id: 'rowing',
  source: 'System',
  name: 'Гребля',
  exerciseTypeId: ExerciseType.Cardio,
}
const pushUps: SubstitutionCandidate = {
  ...details,
  id: 'push-ups',
  source: 'Trainer',
  name: 'Отжимания',
  exerciseTypeId: ExerciseType.Strength,
}

/**
 * Locators look up their element at each use, so they can be made before anything is rendered. The
 * role is matched exactly: the alertdialog that asks about the type isn't found by this one.
 */
const dialog = page.getByRole('dialog')
const button = (name: string | RegExp) => page.getByRole('button', { name })
const search = dialog.getByRole('searchbox')
const comment = dialog.getByLabelText('Короткий комментарий')
const choose = button('Выбрать на эту тренировку')

const onSelect = vi.fn<(selection: unknown) => void>()
/**
 * Read anew at each request, through the closure in open().
 */
let answer: () => unknown

type Props = InstanceType<typeof ClientAdHocSubstitutionDialog>['$props']

/**
 * The changes are spread last and so override the default props. Closing works only because the
 * parent writes the emitted value back to isOpen. Returns the list of requests, for tests that
 * check what was sent.
 */
async function open(changes: Partial<Props> = {}) {
  const requests = await startFakeService(() => answer())
  const isOpen = ref(true)
  const Workout = defineComponent(() => () => [
    h(ClientAdHocSubstitutionDialog, {
      programId: 'spring',
      trainingDayId: 'chest',
      exercise: benchPress,
      currentSelection: null,
      blockedReason: null,
      open: isOpen.value,
      'onUpdate:open': (open: boolean) => void (isOpen.value = open),
      onSelect,
      ...changes,
    }),
    h(ConfirmDialog),
    h(AppToaster),
  ])
  // A new client for each call keeps candidates cached by one test out of the next.
  const queryClient = createAppQueryClient()
  await render(Workout, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
  return requests
}

beforeEach(() => {
  answer = () => ({ items: [pushUps, rowing], totalCount: 2 })
})

test('another type is asked about, and neither answer costs the reason', async () => {
  await open()
  await expect.element(search).toHaveFocus()
  await button(/Гребля/).click()
  await expect.element(dialog.getByRole('radio', { name: 'Занято' })).toHaveFocus()
  await dialog.getByText('Другое', { exact: true }).click()
  await expect.element(comment).toHaveFocus()
  // Spaces alone are trimmed to an empty reason, so the choice stays disabled.
  await comment.fill('  ')
  await expect.element(choose).toBeDisabled()
  await comment.fill(' Штангу забрали ')

  await choose.click()
  const question = page.getByRole('alertdialog', { name: 'Сменить тип упражнения?' })
  await question.getByRole('button', { name: 'Отмена' }).click()
  await expect.element(question).not.toBeInTheDocument()
  // The field keeps the spaces as typed; they are trimmed only in the reason that onSelect gets.
  await expect.element(comment).toHaveValue(' Штангу забрали ')
  expect(onSelect).not.toHaveBeenCalled()

  // The same question must come again, since cancelling it settled nothing.
  await choose.click()
  await question.getByRole('button', { name: 'Сменить и заполнить' }).click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(onSelect.mock.calls).toEqual([
    [{ ...pickFromLibrary(rowing, 'System'), substitutionReason: 'Другое: Штангу забрали' }],
  ])
})

// The prescribed exercise is the bench press, but rowing was chosen before. Choosing rowing again
// keeps the type at cardio, so the dialog closes without a question. A comparison with the bench
// press would ask one and leave the dialog open.
test('the type is compared with that of the exercise chosen before', async () => {
  const former = { ...pickFromLibrary(rowing, 'System'), substitutionReason: 'Занято' }
  await open({ currentSelection: former })
  await button(/Гребля/).click()
  await dialog.getByText('Нет оборудования').click()
  await choose.click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(onSelect).toHaveBeenCalledOnce()
})

test('what was chosen and typed outlives a moment without a connection', async () => {
  await open()
  await button(/Отжимания/).click()
  await dialog.getByText('Другое', { exact: true }).click()
  await comment.fill('Нет места')
  // Comes after the choice and the comment, so the checks below show that both are kept while the
  // notice is visible.
  markServerDegraded()
  await expect.element(dialog.getByText('только при подключении к интернету')).toBeVisible()
  await expect.element(button('Закрыть выбор упражнения')).toHaveFocus()
  await expect.element(comment).toHaveValue('Нет места')
  await expect.element(choose).toBeEnabled()
})

test('what blocks the choice stands in its place, and nothing is asked for', async () => {
  const requests = await open({ blockedReason: 'Сначала дождитесь синхронизации' })
  await expect.element(dialog.getByRole('status')).toHaveTextContent('Сначала дождитесь')
  await expect.element(button('Закрыть выбор упражнения')).toHaveFocus()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
  // Checked after closing, so it covers the whole time that the dialog was open.
  expect(requests).toEqual([])
})

// No click is needed: the request for candidates itself gets the 409. For such an error
// useCandidates shows the toast and calls onRefused.
test('a refusal closes it and says why', async () => {
  answer = () =>
    Response.json({ error_code: 'WorkoutResults.ApprovedSubstitutionsAvailable' }, { status: 409 })
  await open()
  await expect.element(page.getByText('Тренер добавил альтернативы.')).toBeVisible()
  await expect.element(dialog).not.toBeInTheDocument()
})
