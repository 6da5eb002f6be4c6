/*
 * Renders the exercise card in a browser and checks it from outside: by the fields and buttons
 * that people see, and by what it reports to its parent. `open` mounts it with the bench press,
 * the mocks in `on` and `updateResult`, and a test passes only the props that it is about; `done`
 * supplies those of a recorded exercise. An open exercise reports through the callbacks in `on`, a
 * correction of a recorded one through `updateResult`. Expectations often read a mock's last call,
 * because a report carries the whole list of sets and not just the change.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'

import { ExerciseType } from '@/domain/exercise'
import { emptyPrescription } from '@/domain/prescription'
import { ClientFeedbackMode, type AllowedSubstitution } from '@/domain/program'
import { IntensityTechnique } from '@/domain/technique'
import type { WorkoutResultChange } from '@/domain/workout'
import { benchPress, dumbbellPress } from '@/programs/entry.fixture'
import { createFile, startFakeStorage } from '@/testing/fakeStorage'
import { startFakeUploadService } from '@/testing/fakeUploadService'
import AppToaster from '@/ui/AppToaster.vue'

import { toPerformedExercise } from './card/effectiveEntry'
import type { EnteredExercise } from './drafts/content'
import type { EnteredSet } from './drafts/enteredSet'
import ExerciseCard from './ExerciseCard.vue'
import { createResult, createSet } from './sets.fixture'

/**
 * Without `exact`, names match as substrings regardless of case, so "Подход" would also find
 * "Удалить подход 2".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const field = (name: string) => page.getByRole('textbox', { name, exact: true })
const weight = (set: number) => field(`Подход ${set}, вес, кг`)
const reason = field('Причина замены')

/**
 * Numbers the sets from 1 and gives each 8 repetitions: `lifted(80, 70)` is set 1 with 80 and set
 * 2 with 70.
 */
const lifted = (...weights: number[]) =>
  weights.map((weight, index) => createSet({ setNumber: index + 1, weight, reps: 8 }))
/**
 * A cardio exercise beside the strength ones, so that a test can switch to a plan and sets of
 * another kind.
 */
const rowing: AllowedSubstitution = {
  ...dumbbellPress,
  id: 'rowing',
  exerciseId: 'library-rowing',
  exerciseName: 'Гребля',
  exerciseTypeId: ExerciseType.Cardio,
}
const exercise = { ...benchPress, allowedSubstitutions: [dumbbellPress, rowing] }
const inPlaceOfIt = {
  performedExercise: toPerformedExercise(dumbbellPress),
  substitutionReason: 'Занята скамья',
}
/**
 * A stored result names the performed exercise and the reason; the card's own selection also
 * carries the id of the allowed substitution.
 */
const chosen = { allowedSubstitutionId: dumbbellPress.id, ...inPlaceOfIt }

const on = {
  onSetsChanged: vi.fn<(sets: EnteredSet[]) => void>(),
  onSubstitutionChanged: vi.fn<(selection: unknown) => void>(),
  onQuickComplete: vi.fn<(...recorded: unknown[]) => void>(),
  onSkip: vi.fn<(note?: string) => void>(),
}
/**
 * The answer decides what a correction does next: true closes it, false leaves it open with what
 * was typed.
 */
const updateResult = vi.fn<(change: WorkoutResultChange) => Promise<boolean>>()

type Props = Partial<InstanceType<typeof ExerciseCard>['$props']>
const open = (props: Props) =>
  render(ExerciseCard, { props: { exercise, updateResult, ...on, ...props } })

/**
 * Two recorded sets of 80 unless a test says otherwise. `queued` describes a write of this result
 * that hasn't gone through.
 */
const done = (changes: Parameters<typeof createResult>[0] & { queued?: object } = {}): Props => ({
  isComplete: true,
  todayResult: createResult({ sets: lifted(80, 80), ...changes }),
})

test('until it is touched, a list follows the last time, but never under typing hands', async () => {
  const { rerender } = await open({})
  await expect.element(weight(1)).toHaveValue('80')
  await weight(1).click()
  await rerender({ previousResults: createResult({ sets: lifted(90) }) })
  await expect.element(page.getByText('Прошлый раз')).toBeVisible()
  await expect.element(weight(1)).toHaveFocus()
  // Tab moves on within the sets, so the new 90 still waits. It appears only when the click on the
  // note button takes the focus out of them.
  await userEvent.tab()
  await expect.element(weight(1)).toHaveValue('80')
  await button('Заметка').click()
  await expect.element(weight(1)).toHaveValue('90')

  // Typing into one set makes the whole list the user's own: the later result with 100 is
  // displayed, but set 1 keeps its 90.
  await weight(2).fill('85')
  await rerender({ previousResults: createResult({ id: 'later', sets: lifted(100) }) })
  await expect.element(page.getByText('100×8')).toBeVisible()
  await expect.element(weight(1)).toHaveValue('90')
  await expect.element(weight(2)).toHaveFocus()
  // Set 1 took 90×8 from the last time, which had only one set. Set 2 has the typed weight with
  // the 12 repetitions of the plan, and set 3 is still the plan's.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toMatchObject([
    { weight: 90, reps: 8 },
    { weight: 85, reps: 12 },
    { weight: 80 },
  ])
})

test('sets that stand ready beside a typed one follow the last time as soon as it is known', async () => {
  // Without a planned weight, the sets that nobody has touched take over the typed 85 until
  // something better is known.
  const prescription = { ...exercise.prescription, weight: null }
  const { rerender } = await open({ exercise: { ...exercise, prescription } })
  await weight(1).fill('85')
  await button('Заметка').click()
  await expect.element(weight(3)).toHaveValue('85')
  await rerender({ previousResults: createResult({ sets: lifted(90, 90, 70) }) })
  await expect.element(weight(3)).toHaveValue('70')
  // The typed set keeps 85×12. The two ready ones take both weight and repetitions from the last
  // time, so set 3 goes from 85 to 70.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toMatchObject([
    { weight: 85, reps: 12 },
    { weight: 90, reps: 8 },
    { weight: 70, reps: 8 },
  ])
})

test('a set stands ready until it is typed into or rated, also when its card is made anew', async () => {
  // Reads the state from the accessible description of each set's group, so the check covers what
  // a screen reader is told.
  const listReady = () =>
    [1, 2, 3].filter((set) => {
      const group = page.getByRole('group', { name: `Подход ${set}` })
      return group.element().ariaDescription === 'Ещё не выполнен'
    })
  const { unmount } = await open({})
  expect(listReady()).toEqual([1, 2, 3])
  await weight(1).fill('80')
  // The second slider belongs to set 2. Rating it is enough to make the set count as done, so only
  // set 3 remains ready.
  await page.getByRole('slider').nth(1).click()
  await expect.poll(listReady).toEqual([3])
  // The reported sets are all that the new card gets, so they must themselves tell which set was
  // only standing ready.
  const [initialSets] = on.onSetsChanged.mock.lastCall ?? []
  await unmount()
  await open({ initialSets })
  expect(listReady()).toEqual([3])
})

test('a set that was only added can be removed at once, and nothing counts as entered', async () => {
  await open({})
  await button('Подход').click()
  await button('Удалить подход 4').click()
  await expect.element(button('Удалить подход 4')).not.toBeInTheDocument()
  // The focused button disappears with its set, so the focus has to move to a neighbour instead of
  // getting lost.
  await expect.element(button('Удалить подход 3')).toHaveFocus()
  // An empty list means that nothing was entered, although the three planned sets are still on the
  // screen.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toEqual([])
})

test('what a card does not show of the effort is not recorded', async () => {
  // The last time has two sets with both values of effort; the third set comes from the plan,
  // hence the empty object at the end of the expectations.
  const [first, ...others] = lifted(80, 70).map((set) => ({ ...set, rpe: 8, rir: 2 }))
  const clientFeedbackModeId = ClientFeedbackMode.Advanced
  const previousResults = createResult({ sets: first ? [first, ...others] : [] })
  const { rerender } = await open({ clientFeedbackModeId, previousResults })
  const readSets = async () => {
    await button('Выполнено').click()
    // The arguments are the note, the substitution and the sets, in this order.
    return on.onQuickComplete.mock.lastCall?.[2]
  }
  await button('RPE').click()
  await expect.element(field('Подход 1, RPE')).not.toBeInTheDocument()
  expect(await readSets()).toMatchObject([{ rpe: null, rir: 2 }, { rpe: null, rir: 2 }, {}])
  await field('Подход 1, RIR').fill('1')
  expect(on.onSetsChanged.mock.lastCall?.[0]).toMatchObject([{ rpe: null, rir: 1 }, {}, {}])
  await button('RPE').click()
  await button('RIR').click()
  // The 8 returns with its column: hiding a value only keeps it out of the report and doesn't
  // erase it.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toMatchObject([{ rpe: 8, rir: null }, {}, {}])

  updateResult.mockResolvedValue(true)
  await rerender(done({ sets: [{ ...createSet({ reps: 8 }), rpe: 8, rir: 2 }] }))
  await button('Изменить').click()
  await button('RIR').click()
  await button('Сохранить').click()
  // The same rule holds for a correction: the stored 2 is sent as null once its column is hidden.
  expect(updateResult.mock.lastCall?.[0].sets).toMatchObject([{ rpe: 8, rir: null }])
})

test('sets of a technique that this version does not know are plain ones', async () => {
  await open({ exercise: { ...exercise, intensityTechniqueId: 9 } })
  await button('Подход').click()
  // The three planned sets and the added one, so an unknown technique doesn't stop sets from being
  // added.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toHaveLength(4)
})

test('an exercise that nobody has planned is held or repeated, and can be deleted', async () => {
  const onDelete = vi.fn<() => void>()
  const prescription = emptyPrescription()
  const unplanned = { ...benchPress, exerciseTypeId: ExerciseType.Mobility, prescription }
  await open({ exercise: unplanned, canDelete: true, onDelete })
  await button('Повторения').click()
  await field('Количество повторений').fill('12')
  await button('Удержание').click()
  await field('Удержание, секунд').fill('40')
  // After the switch to holding, the 12 repetitions typed before are no longer sent; a set is
  // either repeated or held.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toMatchObject([{ reps: null, holdSeconds: 40 }])
  await button('Удалить упражнение «Жим штанги лёжа»').click()
  expect(onDelete).toHaveBeenCalledOnce()
})

test('sets are added and removed, and told of at once', async () => {
  await open({ initialSets: lifted(80, 70, 60) })
  await button('Удалить подход 2').click()
  // The sets close ranks: the 60 of set 3 is now set 2, and the focus stays on the button with the
  // same number.
  await expect.element(weight(2)).toHaveValue('60')
  await expect.element(button('Удалить подход 2')).toHaveFocus()
  await button('Подход').click()
  // The added set starts with 80, not with the 60 of the set before it.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toMatchObject([
    { setNumber: 1, weight: 80 },
    { setNumber: 2, weight: 60 },
    { setNumber: 3, weight: 80 },
  ])
  await button('Удалить подход 3').click()
  await expect.element(button('Удалить подход 2')).toHaveFocus()
  // The focused button removes set 2. The one set left can't be removed, so its button goes too
  // and the focus falls back to the button that adds sets.
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Удалить подход 1')).not.toBeInTheDocument()
  await expect.element(button('Подход')).toHaveFocus()
})

test('mini-sets go on with the weight of their activation', async () => {
  await open({ exercise: { ...exercise, intensityTechniqueId: IntensityTechnique.MyoReps } })
  // A decimal comma is accepted and reported as the number 42.5.
  await weight(1).fill('42,5')
  await field('Подход 2, повторения').fill('4')
  await expect.element(page.getByText('42.5\u00A0кг', { exact: true }).first()).toBeVisible()
  await button('Выполнено').click()
  const [, , sets] = on.onQuickComplete.mock.lastCall ?? []
  // Only the first weight was typed; both mini-sets are sent with it, also the one that wasn't
  // touched.
  expect(sets).toMatchObject([{ weight: 42.5 }, { weight: 42.5, reps: 4 }, { weight: 42.5 }])
})

// Each row breaks one rule: not a number, a fraction where whole repetitions are needed, or a
// value out of range. The comma in "8,5" is refused only because repetitions are whole; weights
// may have one.
test.each([
  ['повторения', '6-8', 'Введите число'],
  ['повторения', '8,5', 'Введите целое число без точки и запятой'],
  ['повторения', '1200', 'От 1 до 1000'],
  ['вес, кг', '1005', 'От 0 до 1000 кг'],
  ['вес, кг', '-5', 'От 0 до 1000 кг'],
  ['RPE', '75', 'От 1 до 10'],
])('an exercise is not recorded with "%s" %s', async (name, typed, refusal) => {
  await open({ clientFeedbackModeId: ClientFeedbackMode.Advanced })
  const wrong = field(`Подход 2, ${name}`)
  await wrong.fill(typed)
  await button('Выполнено').click()
  // The refusal leads to the faulty field, which isn't the first one, and its text is tied to the
  // field for screen readers.
  await expect.element(wrong).toHaveFocus()
  await expect.element(wrong).toHaveAccessibleDescription(refusal)
  expect(on.onQuickComplete).not.toHaveBeenCalled()
  // 7 is valid in each of the tested fields, so the same correction serves all the rows.
  await wrong.fill('7')
  await button('Выполнено').click()
  expect(on.onQuickComplete).toHaveBeenCalledOnce()
})

test('a copy that is taken back leaves nothing entered', async () => {
  // The button that takes the copy back is in a toast, which needs the toaster on the page.
  await render(AppToaster)
  await open({
    previousResults: createResult({ sets: lifted(90, 85) }),
    exercise: { ...exercise, prescriptionModifiedOnUtc: '2031-01-01T00:00:00Z' },
  })
  await button('Прошлый раз')
    .or(page.getByRole('button', { name: /Прошлый раз/ }))
    .click()
  await expect.element(weight(2)).toHaveValue('85')
  expect(on.onSetsChanged.mock.lastCall?.[0]).toMatchObject([{ weight: 90 }, { weight: 85 }, {}])
  await button('Отменить').click()
  await expect.element(weight(2)).toHaveValue('80')
  // Taking the copy back reports an empty list rather than the planned sets, so nothing is left
  // that looks like the user's input.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toEqual([])
})

// The number is how many notices are expected. The notice belongs to new targets that fill the
// fields themselves: sets typed before suppress it, and so does a last time that isn't ruled out
// with null.
test.each([
  ['targets that stand in the fields', { previousResults: null }, 1],
  ['targets beside what was typed before', { previousResults: null, initialSets: lifted(70) }, 0],
  ['targets of which the last time may have known', {}, 0],
])('new %s', async (_, props, notices) => {
  const updated = { ...exercise, prescriptionModifiedOnUtc: '2030-05-02T00:00:00Z' }
  await open({ ...props, exercise: updated, showTrainerPlanUpdateMarker: true })
  expect(page.getByText('План обновлён').elements()).toHaveLength(notices)
})

test('another exercise has its own last time, plan and sets, and needs a reason', async () => {
  await open({ previousResults: createResult({ sets: lifted(90) }) })
  await weight(1).fill('95')
  await button('Альтернативы').click()
  await button('Гребля Силовое').click()
  await expect.element(page.getByText('Назначено: 1 × 20мин · ЧСС 120-140 уд/мин')).toBeVisible()
  await expect.element(page.getByText('Прошлый раз')).not.toBeInTheDocument()
  // The typed 95 belongs to the bench press, so for the rowing nothing counts as entered.
  expect(on.onSetsChanged.mock.lastCall?.[0]).toEqual([])

  await button('Выполнено').click()
  await expect.element(reason).toHaveFocus()
  await expect.element(reason).toHaveAttribute('aria-invalid', 'true')
  // A missing reason stops the recording just as a wrong number does, and the focus goes to its
  // field.
  expect(on.onQuickComplete).not.toHaveBeenCalled()
  await reason.fill('Болит плечо ')
  // The reason was typed with a space at its end, which is cut off before it is reported.
  const selection = {
    allowedSubstitutionId: rowing.id,
    substitutionReason: 'Болит плечо',
    performedExercise: toPerformedExercise(rowing),
  }
  await button('Выполнено').click()
  expect(on.onSubstitutionChanged.mock.lastCall).toEqual([selection])
  // No note was written, so it is undefined. The rowing plan has a single interval, hence one set.
  expect(on.onQuickComplete.mock.calls).toEqual([[undefined, selection, [createSet()]]])

  await button('Вернуть основное').click()
  // The sets of the prescribed exercise were kept while another was chosen, so 95 is back and all
  // three sets are reported again.
  await expect.element(weight(1)).toHaveValue('95')
  expect(on.onSubstitutionChanged.mock.lastCall).toEqual([null])
  expect(on.onSetsChanged.mock.lastCall?.[0]).toHaveLength(3)
})

test('each exercise of an equal plan shows the sets that it sends', async () => {
  // Both exercises start with the same 80, so equal plans can't show whose sets are on the screen.
  // The typed 47.5 and 30 tell them apart.
  await open({})
  const send = async () => {
    await button('Выполнено').click()
    const [, , sets] = on.onQuickComplete.mock.lastCall ?? []
    return sets
  }
  await weight(1).fill('47,5')
  await button('Альтернативы').click()
  await button('Жим гантелей Силовое').click()
  await reason.fill('Занято')
  await expect.element(weight(1)).toHaveValue('80')
  expect(await send()).toMatchObject([{ weight: 80 }, {}, {}])
  await weight(1).fill('30')
  await button('Вернуть основное').click()
  await expect.element(weight(1)).toHaveValue('47,5')
  expect(await send()).toMatchObject([{ weight: 47.5 }, {}, {}])
})

test('what was entered comes back, with the exercise that it was entered for', async () => {
  await open({ initialSubstitution: chosen, initialSets: lifted(24), initialNote: 'Легко' })
  await expect.element(page.getByRole('heading', { name: 'Жим гантелей' })).toBeVisible()
  await expect.element(weight(1)).toHaveValue('24')
  await button('Заметка').click()
  await button('Пропуск').click()
  // Skipping passes on only the note; sets and substitution stay with the card.
  expect(on.onSkip.mock.calls).toEqual([['Легко']])
  await button('Выполнено').click()
  // Everything goes out as it came in, although no field was touched after mounting.
  expect(on.onQuickComplete.mock.lastCall).toEqual(['Легко', chosen, lifted(24)])
})

// While a write is waiting, a change could collide with it, so the button is missing. Once it was
// refused or has expired, or if there is none, the result can be changed.
test.each([
  [undefined, true],
  ['waiting', false],
  ['refused', true],
  ['expired', true],
] as const)('a result whose write is %s can be changed: %s', async (state, canChange) => {
  const queued = state && { opId: '1', state, reason: null, videos: [] }
  await open(done({ queued }))
  expect(page.getByText('В очереди').elements()).toHaveLength(state === 'waiting' ? 1 : 0)
  expect(button('Изменить').elements()).toHaveLength(canChange ? 1 : 0)
})

test('a correction closes once it is stored, and leaves the replacement alone', async () => {
  // The heading must come from the performed exercise in the result, because the `exercise` prop
  // names the bench press.
  const { rerender } = await open({ ...done(inPlaceOfIt), exercise: benchPress })
  const name = page.getByRole('heading', { name: 'Жим гантелей' })
  await expect.element(name).toBeVisible()
  await button('Изменить').click()
  await weight(2).fill('75')
  updateResult.mockResolvedValueOnce(false)
  await button('Сохранить').click()
  await expect.element(button('Сохранить')).toBeEnabled()
  // The stored result disappears under an open correction; the typed 75 has to survive that.
  await rerender({ todayResult: null, isComplete: false })
  await expect.element(weight(2)).toHaveValue('75')

  updateResult.mockResolvedValueOnce(true)
  await button('Сохранить').click()
  await expect.element(button('Сохранить')).not.toBeInTheDocument()
  expect(updateResult.mock.lastCall).toMatchObject([{ sets: lifted(80, 75), note: '' }])
  // A correction goes through `updateResult` alone and must not look like input for an open
  // exercise.
  expect(on.onSetsChanged).not.toHaveBeenCalled()
})

test('a correction names another exercise with its reason, or the prescribed one again', async () => {
  updateResult.mockResolvedValue(true)
  await open(done(inPlaceOfIt))
  await button('Изменить').click()
  await reason.fill('Так удобнее')
  await button('Сохранить').click()
  expect(updateResult.mock.lastCall?.[0].substitution).toEqual({
    ...chosen,
    substitutionReason: 'Так удобнее',
  })
  // The mock stores nothing, so the props are unchanged and this correction starts from the
  // replacement again.
  await button('Изменить').click()
  await button('Вернуть основное').click()
  await button('Сохранить').click()
  // Null asks for the prescribed exercise again, whereas an object names the replacement and its
  // reason.
  expect(updateResult.mock.lastCall).toMatchObject([
    { sets: lifted(80, 80), note: '', substitution: null },
  ])
})

test('a skipped exercise offers its sets like an open one, and stays skipped with a new note', async () => {
  updateResult.mockResolvedValue(true)
  const onCorrectionChanged = vi.fn<(correction?: EnteredExercise) => void>()
  const skipped = {
    isSkipped: true,
    todayResult: createResult({ status: 'Skipped' }),
    previousResults: createResult({ sets: lifted(90) }),
    onCorrectionChanged,
  }
  const visit = await open(skipped)
  await button('Изменить').click()
  await expect.element(weight(1)).toHaveValue('90')
  await button('Сохранить').click()
  // Saving without a change sends the sets that were offered, the first of them taken from the
  // last time.
  expect(updateResult.mock.lastCall?.[0].sets).toMatchObject([{ weight: 90, reps: 8 }, {}, {}])

  await button('Изменить').click()
  await button('Заметка').click()
  await field('Заметка').fill('Болит плечо')
  // The unfinished correction is handed to a new card, as after leaving the page and coming back.
  const initialCorrection = onCorrectionChanged.mock.lastCall?.[0]
  await visit.unmount()
  const changedSince = createResult({ status: 'Skipped', modifiedOnUtc: '2030-05-02T10:00:00Z' })
  await open({ ...skipped, todayResult: changedSince, initialCorrection })
  await expect.element(page.getByText('упражнение останется пропущенным')).toBeVisible()
  await button('Сохранить').click()
  // The result was changed on 2 May, but the correction began from the state of 1 May and must
  // name that one as its basis.
  const version = '2030-05-01T10:00:00Z'
  // Only the note was touched, so no sets are sent and the exercise stays skipped.
  expect(updateResult.mock.lastCall).toEqual([{ note: 'Болит плечо', version }])

  await button('Изменить').click()
  await page.getByRole('button', { name: /Скопировать/ }).click()
  await button('Сохранить').click()
  // Copying the last time makes the sets count as entered, so now they are sent as well.
  expect(updateResult.mock.lastCall?.[0].sets).toMatchObject([{ weight: 90, reps: 8 }, {}, {}])
})

test('a recorded exercise shows its videos and what the trainer answered', async () => {
  const onRemoveAttachment = vi.fn<(resultId: string, attachmentId: string) => void>()
  const attachments = [{ id: 'film', url: '/film.mp4', setNumber: 2 }]
  await open({
    ...done({ attachments, feedback: { text: 'Лопатки сведены' } }),
    onRemoveAttachment,
  })
  await expect.element(page.getByText('Лопатки сведены')).toBeVisible()
  await button('Изменить').click()
  await button('Удалить видео: подход 2').click()
  expect(onRemoveAttachment.mock.calls).toEqual([['result', 'film']])
})

test('what is on its way keeps its videos; of what was refused they can be removed', async () => {
  const onRemoveAttachment = vi.fn<(resultId: string, attachmentId: string) => void>()
  const attachments = [{ id: 'film', url: '/files/arrived.mp4', setNumber: 1 }]
  // The first video is in both lists: its storage key is the end of the attachment's address. The
  // second one is only in the queue.
  const videos = ['arrived.mp4', 'waiting.mp4'].map((storageKey) => ({ storageKey }))
  const inState = (state: string) =>
    done({ attachments, queued: { opId: '1', state, reason: null, videos } })
  const { rerender } = await open({ ...inState('waiting'), onRemoveAttachment })
  await expect.element(page.getByText('Видео · 1')).toBeVisible()
  expect(page.getByRole('button', { name: /^Удалить видео/ }).elements()).toEqual([])

  await rerender(inState('refused'))
  await button('Изменить').click()
  await button('Удалить видео').click()
  await button('Удалить видео: подход 1').click()
  // A video that is only queued is removed by its storage key, an attached one by its attachment
  // id.
  expect(onRemoveAttachment.mock.calls.map(([, id]) => id)).toEqual(['waiting.mp4', 'film'])
})

test('a card that shrinks to a line stays on the screen', async () => {
  const { container, rerender } = await open({})
  // The padding leaves room to scroll. Turning off the browser's scroll anchoring means that the
  // card itself has to keep its place.
  container.style.cssText = 'padding: 0 0 200vh; overflow-anchor: none'
  // With this button at the top edge, most of the card is above the screen, where the short
  // version would end up out of sight.
  button('Выполнено').element().scrollIntoView({ block: 'start' })
  await rerender(done())
  await expect.element(page.getByRole('article')).toBeInViewport()
})

test('rests are offered where somebody times them', async () => {
  const { rerender } = await open({})
  await expect.element(button('Запустить отдых 2м')).not.toBeInTheDocument()
  const onStartRest = vi.fn<(seconds: number, label: string) => void>()
  await rerender({ onStartRest })
  // Each set has such a button; the second one passes its set number on in the label, and 2
  // minutes as 120 seconds.
  await button('Запустить отдых 2м').nth(1).click()
  expect(onStartRest.mock.calls).toEqual([[120, 'Жим штанги лёжа · подход 2']])
})

test('a correction with a new video waits until the video has arrived', async () => {
  vi.spyOn(HTMLInputElement.prototype, 'click').mockImplementation(() => {}) // no file dialog
  const { auth } = await startFakeUploadService()
  const uploads = startFakeStorage()
  const onUploadingChanged = vi.fn<(isUploading: boolean) => void>()
  updateResult.mockResolvedValue(true)
  await open({ ...done(), draftPlace: 'bench', onUploadingChanged })
  await button('Изменить').click()
  for (const name of ['Видео', 'Общее', 'Записать']) await button(name).click()
  const film = createFile('жим.mp4', 'video/mp4', '\0\0\0\x18ftypmp42')
  await userEvent.upload(document.querySelector('input[type="file"]') ?? document.body, film)
  // Saving now would send the correction without the video, so it waits for the upload.
  await expect.element(button('Сохранить')).toBeDisabled()
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  // Until this answer the upload stays open, which makes the disabled state above observable.
  uploads[0]?.answer(204)
  await button('Сохранить').click()
  expect(updateResult.mock.lastCall?.[0].newVideos).toMatchObject([{ fileSize: film.size }])
  expect(onUploadingChanged.mock.calls).toEqual([[true], [false], [false]])
  // The store and the stubbed globals don't end with the card, so they are cleared for the tests
  // that follow.
  auth.$dispose()
  vi.unstubAllGlobals()
})

test('before a workout there is only the plan', async () => {
  await open({
    exercise: { ...exercise, intensityTechniqueId: IntensityTechnique.MyoReps },
    readonly: true,
    clientFeedbackModeId: ClientFeedbackMode.Advanced,
    trainerComment: 'Без рывков',
  })
  await expect.element(page.getByText('Без рывков')).toBeVisible()
  const sets = page.getByRole('listitem').elements()
  expect(sets.map(({ textContent }) => textContent)).toEqual(
    ['A', 'M1', 'M2'].map((label) => `${label} 80\u00A0кг × 8-12`),
  )
  // A plan that is only read has no fields to type into, even with the advanced feedback switched
  // on.
  expect(page.getByRole('textbox').elements()).toEqual([])
})
