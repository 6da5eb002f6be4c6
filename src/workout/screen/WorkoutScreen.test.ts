/*
 * Mounts the real workout screen in a browser over a fake service and checks what people entered,
 * recorded or skipped after they leave the page, finish the workout or get a changed plan.
 * beforeEach signs in, points the service at the shared `results`, `requests` and `answer`, and
 * drops the outbox; `open` then renders a visit. Drafts, kept files and first results have to be
 * in place before `open`, since the screen picks them up from there. The outcome is read from the
 * page and from the writes left in the outbox.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { deleteDB } from 'idb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { markServerDegraded } from '@/core/connectivity'
import { compareAndSwapOpForOwner, dropOps, getOpsForScope } from '@/core/outbox'
import { createAppQueryClient } from '@/core/queryClient'
import { forgetFile, keepFile } from '@/core/uploads/keptFiles'
import { ExerciseType } from '@/domain/exercise'
import { emptyPrescription, type Prescription } from '@/domain/prescription'
import { ClientFeedbackMode, type ProgramDayEntry, type TrainingDay } from '@/domain/program'
import type { WorkoutResult } from '@/domain/workout'
import type { AuthStore } from '@/identity/authStore'
import { dumbbellPress } from '@/programs/entry.fixture'
import { signInAsTrainer } from '@/testing/fakeSession'
import { ConfirmDialog } from '@/ui/confirm'

import { toPerformedExercise } from '../card/effectiveEntry'
import { emptyDraft, toDraftKey, toExercisePlace, writeDraft } from '../drafts/storage'
import { readBody, type WriteBody } from '../results/queuedWrite'
import { clientScope, selfScope, trainerScope, type WorkoutScope } from '../scope'
import { createResult, createSet } from '../sets.fixture'
import { button, card, cardButton, exercise, weight } from './cards.fixture'
import WorkoutScreen from './WorkoutScreen.vue'

const date = '2030-05-01'
const day: TrainingDay = {
  id: 'chest',
  name: 'Грудь',
  order: 1,
  dayOfWeek: null,
  timesPerWeek: null,
  exercises: [exercise('Жим', 1), exercise('Тяга', 2)],
}
const program = {
  id: 'spring',
  name: 'Весна',
  clientId: 'anna',
  clientFeedbackModeId: ClientFeedbackMode.Simple,
  trainerComments: [],
  allowClientAdHocSubstitutions: false,
  clientAdHocSubstitutionFeatureAvailable: false,
}
/**
 * The drafts with a replacement and the result that the service later returns share this object,
 * so both name the same performed exercise.
 */
const performedExercise = toPerformedExercise(dumbbellPress)
/**
 * Spread over an exercise, this replaces its whole prescription: targets that are not given are
 * empty instead of staying those of the bench press.
 */
const typeOf = (exerciseTypeId: ExerciseType, targets: Partial<Prescription>) => ({
  exerciseTypeId,
  prescription: { ...emptyPrescription(), ...targets },
})
/**
 * One set of 70 kg × 8 differs from the planned 80 kg × 12, so a test can tell recorded figures
 * from planned ones.
 */
const recorded = (exerciseEntryId: string) =>
  createResult({
    id: `result of ${exerciseEntryId}`,
    exerciseEntryId,
    recordedDate: date,
    sets: [createSet({ weight: 70, reps: 8 })],
  })

let auth: AuthStore
let pinia: Awaited<ReturnType<typeof signInAsTrainer>>['pinia']
/** The day's results in the fake service. */
let results: WorkoutResult[]
let requests: string[]
/**
 * Tests swap this function to hold a request back or to refuse it. It gets neither the requests
 * for previous results nor the plain reads of the results.
 */
let answer: (path: string) => Response | Promise<Response> | undefined

beforeEach(async () => {
  results = []
  requests = []
  answer = () => undefined
  const session = await signInAsTrainer((path, body) => {
    requests.push(path)
    if (path.includes('/previous')) return Response.json(null)
    // A request with a body is a write and goes to `answer`. Both variables are looked up at each
    // request, so a test can change them while the screen is open.
    return path.includes('results') && !body ? Response.json(results) : answer(path)
  })
  auth = session.auth
  pinia = session.pinia
  // The outbox is a browser database that outlives a test; without this, the exact lists of queued
  // writes below would include those of earlier tests.
  await deleteDB('palvano-outbox')
})
afterEach(() => auth.$dispose())

/** The bodies of the queued writes by the names of their exercises. */
async function readQueued() {
  const ops = await getOpsForScope(auth.durableAuthorizationScopeId ?? '')
  const nameOf = ({ exerciseEntryId = '' }: WriteBody) => exerciseEntryId
  // Sorted by name, the expected lists don't depend on the order in which the screen queued the
  // writes: Бег comes before Жим, and Жим before Мост.
  return ops.map(readBody).sort((a, b) => nameOf(a).localeCompare(nameOf(b)))
}

/**
 * Renders one visit to the page. Router and query client are new each time, so a later visit can't
 * show cached answers of an earlier one; pinia stays the same within a test.
 */
async function open(
  scope: WorkoutScope,
  shownDay = day,
  changes = {},
  learnDate?: () => Promise<string>,
) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: WorkoutScreen }],
  })
  // The memory history has no place yet, so the route is settled before the screen is mounted.
  await router.push('/')
  const queryClient = createAppQueryClient()
  return render(WorkoutScreen, {
    props: { scope, program: { ...program, ...changes }, day: shownDay, date, learnDate },
    global: { plugins: [pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
}

// The second row leaves no exercise without a result, so an open correction has to come back even
// when the whole day is recorded. The recorded 70 becomes 75, survives the first unmount, and is
// gone for good after "Отмена".
test.each([
  ['of a workout that goes on', ['Жим']],
  ['of a day that is recorded whole', ['Жим', 'Тяга']],
])('an open correction %s comes back, until it is closed', async (_, names) => {
  results = names.map(recorded)
  const visit = await open(clientScope)
  await cardButton('Жим', 'Изменить').click()
  await weight('Жим').fill('75')
  await visit.unmount()

  const next = await open(clientScope)
  await expect.element(weight('Жим')).toHaveValue('75')
  await cardButton('Жим', 'Отмена').click()
  await next.unmount()

  await open(clientScope)
  await expect.element(cardButton('Жим', 'Изменить')).toBeVisible()
  // `query` doesn't wait, so this check comes after the button "Изменить" has appeared; earlier,
  // the field could be missing just because the card wasn't drawn yet.
  expect(weight('Жим').query()).toBeNull()
})

// The plan was changed on 20 April. Without results that is no news; with a result of 18 April it
// is, and even the card of Тяга says so, though only Жим was recorded.
test('a plan that nobody has trained by has no news', async () => {
  const changed = (name: string, order: number) => ({
    ...exercise(name, order),
    prescriptionModifiedOnUtc: '2030-04-20T12:00:00Z',
  })
  const exercises = [changed('Жим', 1), changed('Тяга', 2)]
  const first = await open(clientScope, { ...day, exercises })
  await expect.element(card('Тяга')).toBeVisible()
  // Both exercises must have asked for their previous results before the absence of the notice
  // means anything.
  await expect.poll(() => requests.filter((path) => path.includes('/previous'))).toHaveLength(2)
  expect(page.getByText('План обновлён').elements()).toEqual([])
  await first.unmount()

  const createdOnUtc = '2030-04-18T12:00:00Z'
  results = [{ ...recorded('Жим'), recordedDate: '2030-04-18', createdOnUtc }]
  await open(clientScope, { ...day, exercises })
  await expect.element(card('Тяга').getByText('План обновлён')).toBeVisible()
})

test('sets stay with the exercise for which they were typed, however often the page is left', async () => {
  const first = await open(clientScope)
  // The decimal comma is typed as people do it and has to come back unchanged, so the draft must
  // keep the entry across both visits and the replacement.
  await weight('Жим').fill('47,5')
  await first.unmount()

  const second = await open(clientScope)
  await cardButton('Жим', 'Альтернативы').click()
  await card('Жим')
    .getByRole('button', { name: /^Жим гантелей/ })
    .click()
  // The alternative starts with its own planned weight; 47,5 is set aside for Жим and returns once
  // the main exercise is chosen again.
  await expect.element(weight('Жим гантелей')).toHaveValue('80')
  await card('Жим гантелей').getByLabelText('Причина замены').fill('Занято')
  await second.unmount()

  await open(clientScope)
  await cardButton('Жим гантелей', 'Вернуть основное').click()
  await expect.element(weight('Жим')).toHaveValue('47,5')
})

// Жим has a result, so its correction is a PUT that keeps the recorded 8 repetitions; Тяга has
// none, so it becomes a POST with all three planned sets.
test('the finish stores an open correction first', async () => {
  results = [recorded('Жим')]
  await open(clientScope)
  await cardButton('Жим', 'Изменить').click()
  await weight('Жим').fill('75')
  await weight('Тяга').fill('60')
  await button('Завершить').click()
  await expect.element(page.getByText('Тренировка завершена!')).toBeVisible()
  const ops = await getOpsForScope(auth.durableAuthorizationScopeId ?? '')
  // ISO times sort as text, so this puts the writes in the order of their capture and shows that
  // the correction came first.
  expect(ops.toSorted((a, b) => a.capturedAt.localeCompare(b.capturedAt))).toMatchObject([
    { method: 'PUT', body: { exerciseEntryId: 'Жим', sets: [{ weight: 75, reps: 8 }] } },
    { method: 'POST', body: { exerciseEntryId: 'Тяга', sets: [{ weight: 60 }, {}, {}] } },
  ])
})

const run = { ...exercise('Бег', 3), ...typeOf(ExerciseType.Cardio, { durationSeconds: 600 }) }
const stretch = { ...exercise('Мост', 4), ...typeOf(ExerciseType.Mobility, { holdSeconds: 25 }) }

// Three exercises get a value or a mark and two don't. The targets fill in what wasn't typed: Жим
// is stored as 75 × 12, and Бег with its planned 600 seconds beside the typed pulse of 140.
test.each([clientScope, trainerScope, selfScope])(
  'of a workout of $name, the finish stores each exercise with a typed value, and no other',
  async (scope) => {
    // Neither of these may be stored: Присед only gets one more empty set, and in Выпад a weight
    // is typed and then cleared.
    const idle = [exercise('Присед', 5), exercise('Выпад', 6)]
    await open(scope, { ...day, exercises: [exercise('Жим', 1), run, stretch, ...idle] })
    await weight('Жим').fill('75')
    await card('Бег').getByLabelText('средний пульс').fill('140')
    // A hold has no figure to type here, so the mark alone makes the exercise count, with the 25
    // seconds of its plan.
    await cardButton('Мост', 'Сделал').first().click()
    await cardButton('Присед', 'Подход').click()
    await weight('Выпад').fill('30')
    await weight('Выпад').fill('')
    await button('Завершить').click()
    await expect.element(page.getByText('Тренировка завершена!')).toBeVisible()
    expect(await readQueued()).toMatchObject([
      { exerciseEntryId: 'Бег', sets: [{ durationSeconds: 600, avgHr: 140 }] },
      { exerciseEntryId: 'Жим', sets: [{ weight: 75, reps: 12 }, {}, {}] },
      { exerciseEntryId: 'Мост', sets: [{ holdSeconds: 25 }] },
    ])
  },
)

// The finish starts with 80 typed for Тяга and a pulse for Бег, then hangs on saving the
// replacement of Жим. Meanwhile Тяга is recorded with 78 and Бег is skipped. Afterwards each has
// exactly one queued write, so the finish must look at the present state after its wait, not at
// what it saw when it began.
test('the finish leaves alone what was recorded or skipped while it saved a replacement', async () => {
  const scope = auth.durableAuthorizationScopeId ?? ''
  const place = { mode: 'client', programId: program.id, dayId: day.id, date } as const
  const { exerciseId: adHocExerciseId } = performedExercise
  const pick = { adHocExerciseId, substitutionReason: 'Занято', performedExercise }
  // The draft is written under the key of the same scope, program, day and date that the screen
  // will use; with another key the screen wouldn't find the replacement.
  writeDraft(toDraftKey(scope, place), { ...emptyDraft(), substitutions: { Жим: pick } })
  let save: ((response: Response) => void) | undefined
  // The promise stays open until the test calls `save`, which keeps the finish in the middle of
  // its work.
  answer = () => new Promise((resolve) => (save = resolve))
  const free = {
    allowClientAdHocSubstitutions: true,
    clientAdHocSubstitutionFeatureAvailable: true,
  }
  // Without allowed substitutions in the plan, the replacement of Жим can only be the client's own
  // choice.
  const exercises = [{ ...exercise('Жим', 1), allowedSubstitutions: [] }, exercise('Тяга', 2), run]
  await open(clientScope, { ...day, exercises }, free)
  await weight('Тяга').fill('80')
  await card('Бег').getByLabelText('средний пульс').fill('140')
  await button('Завершить').click()
  // Once `save` is set, the request has reached the service, so what follows really happens during
  // the saving.
  await expect.poll(() => save).toBeDefined()
  await weight('Тяга').fill('78')
  await cardButton('Тяга', 'Выполнено').click()
  await cardButton('Бег', 'Пропуск').click()
  await render(ConfirmDialog)
  await page.getByRole('alertdialog').getByRole('button', { name: 'Пропустить' }).click()
  await expect.element(cardButton('Бег', 'Пропуск')).not.toBeInTheDocument()
  const origin = { substitutionOrigin: 'ClientAdHoc', performedExerciseSource: 'Trainer' } as const
  // The result is put in place before the answer is released, so a read that follows the save
  // already finds the replacement recorded.
  results = [{ ...recorded('Жим'), ...origin, performedExercise }]
  save?.(Response.json('created', { status: 201 }))
  await expect.element(page.getByText('Тренировка завершена!')).toBeVisible()
  expect(await readQueued()).toMatchObject([
    { exerciseEntryId: 'Бег' },
    { exerciseEntryId: 'Тяга', sets: [{ weight: 78 }, {}, {}] },
  ])
})

// Жим is untouched and is skipped at once; Тяга has a typed 60, so a question comes first, and
// "Отмена" keeps the value. The one queued write is the skip of Жим.
test('a skip asks only about what would be lost', async () => {
  await render(ConfirmDialog)
  await open(clientScope)
  await cardButton('Жим', 'Пропуск').click()
  await expect.element(cardButton('Жим', 'Пропуск')).not.toBeInTheDocument()
  await weight('Тяга').fill('60')
  await cardButton('Тяга', 'Пропуск').click()
  const question = page.getByRole('alertdialog')
  await expect.element(question).toHaveTextContent('Введённые подходы будут удалены.')
  await question.getByRole('button', { name: 'Отмена' }).click()
  await expect.element(weight('Тяга')).toHaveValue('60')
  expect(await readQueued()).toHaveLength(1)
})

// Both figures of the only recorded set have to be cleared. As `listCorrectedSets` has it, a
// correction without any figure left, where there were some before, has no sets to store.
test('an exercise that was recorded by mistake becomes a skipped one when its sets are emptied', async () => {
  results = [recorded('Жим')]
  await open(clientScope)
  await cardButton('Жим', 'Изменить').click()
  await weight('Жим').fill('')
  await card('Жим').getByLabelText('Подход 1, повторения').fill('')
  await cardButton('Жим', 'Сохранить').click()
  await expect.element(card('Жим')).toHaveTextContent('Пропущено')
  expect(await readQueued()).toMatchObject([{ exerciseEntryId: 'Жим', status: 3, sets: [] }])
})

test('an exercise whose video is still on its way was done, whatever is emptied', async () => {
  const scope = auth.durableAuthorizationScopeId ?? ''
  const place = { mode: 'client', programId: program.id, dayId: day.id, date } as const
  const film = { stagedId: 'film', name: 'film.mp4', size: 4, mimeType: 'video/mp4' }
  // The video is kept at the place of Жим in this very draft before the screen opens, which is how
  // the screen can tell that it belongs to the exercise.
  await keepFile({
    ...film,
    place: toExercisePlace(toDraftKey(scope, place), 'Жим'),
    keptAt: new Date().toISOString(),
    isLate: true,
  })
  results = [recorded('Жим')]
  await open(clientScope)
  await cardButton('Жим', 'Изменить').click()
  await weight('Жим').fill('')
  await card('Жим').getByLabelText('Подход 1, повторения').fill('')
  await cardButton('Жим', 'Сохранить').click()
  await expect.poll(readQueued).toMatchObject([{ exerciseEntryId: 'Жим', sets: [] }])
  // The match above ignores fields it doesn't name, so the status needs a check of its own.
  expect(await readQueued()).not.toMatchObject([{ status: 3 }])
  // The test takes its file back, so that later tests don't find a video for Жим at the same
  // place.
  await forgetFile(film.stagedId)
})

// The write is removed once through the card, with its question, and once directly in the outbox,
// where the screen has to notice the change by itself.
test.each([
  [
    'in its card',
    async () => {
      await cardButton('Жим', 'Удалить неотправленное: Жим').click()
      await page.getByRole('alertdialog').getByRole('button', { name: 'Удалить' }).click()
    },
  ],
  ['elsewhere', async () => dropOps(await getOpsForScope(auth.durableAuthorizationScopeId ?? ''))],
])('after a refused write was deleted %s, its exercise begins anew', async (_, remove) => {
  await render(ConfirmDialog)
  await open(clientScope)
  await weight('Жим').fill('75')
  await cardButton('Жим', 'Выполнено').click()
  await expect.element(card('Жим')).toHaveTextContent('В очереди')
  const scope = auth.durableAuthorizationScopeId ?? ''
  const [{ identityId, opId } = { identityId: '', opId: '' }] = await getOpsForScope(scope)
  // The refusal is written straight into the queued operation; no request has to fail for the card
  // to show it.
  await compareAndSwapOpForOwner(identityId, scope, opId, undefined, (op) => ({
    ...op,
    status: 'failed',
  }))
  await expect.element(card('Жим')).toHaveTextContent('Не отправлено')
  await remove()
  // The planned 80 is back instead of the typed 75: with the write, its figures are gone too.
  await expect.element(weight('Жим')).toHaveValue('80')
})

// The trainer's replacement is sent directly, so `answers` collects one resolver per attempt. The
// first gets a 400 and the finish sends a second; while that one is open, 60 is typed for Тяга.
// Only Тяга ends up in the outbox, including the value typed after the finish was pressed.
test('the finish waits for a record on its way, tries it again, and takes what is typed meanwhile', async () => {
  const scope = auth.durableAuthorizationScopeId ?? ''
  const place = { mode: 'trainer', programId: program.id, dayId: day.id, date } as const
  const pick = { adHocExerciseId: 'own', substitutionReason: 'Занято', performedExercise }
  writeDraft(toDraftKey(scope, place), { ...emptyDraft(), substitutions: { Жим: pick } })
  const answers: ((response: Response) => void)[] = []
  answer = () => new Promise((resolve) => answers.push(resolve))
  await open(trainerScope)
  await cardButton(performedExercise.exerciseName, 'Выполнено').click()
  await expect.poll(() => answers).toHaveLength(1)
  await button('Завершить').click()
  await expect.element(page.getByText('Сохранение...')).toBeVisible()
  answers[0]?.(new Response(null, { status: 400 }))
  await expect.poll(() => answers).toHaveLength(2)
  await weight('Тяга').fill('60')
  answers[1]?.(Response.json('created', { status: 201 }))
  await expect.element(page.getByText('Тренировка завершена!')).toBeVisible()
  expect(await getOpsForScope(scope)).toMatchObject([
    { body: { exerciseEntryId: 'Тяга', sets: [{ weight: 60 }, {}, {}] } },
  ])
})

test('without a connection, a trainer reads when the library can be used', async () => {
  await open(trainerScope)
  // The connection breaks only after the screen was opened. A rejected TypeError is how fetch
  // reports a network failure.
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  markServerDegraded()
  await cardButton('Жим', 'Альтернативы').click()
  await expect.element(card('Жим')).toHaveTextContent('Только онлайн до записи результата')
})

// The entry keeps its id while its main exercise changes, the case that `followMainExercise`
// handles. If the plan still offers the bench press, it becomes the chosen substitution and 75
// stays visible. If not, 75 is set aside, the new main exercise shows its planned 80, and the
// finish is blocked until the plan offers the former exercise again.
test('typed sets stay with their exercise when the trainer makes an alternative the main one', async () => {
  // The main exercise gets an id of its own here, so that the alternative below can carry the same
  // one after the swap.
  const bench = { ...exercise('Жим', 1), originalExerciseId: 'bench' }
  const alternative = { ...dumbbellPress, exerciseId: 'bench', exerciseName: 'Жим' }
  const { exerciseId: originalExerciseId, exerciseName } = dumbbellPress
  const promoted = { ...bench, originalExerciseId, exerciseName }
  const show = (exercise: ProgramDayEntry) => ({ day: { ...day, exercises: [exercise] } })

  const visit = await open(clientScope, { ...day, exercises: [bench] })
  await weight('Жим').fill('75')
  await visit.rerender(show({ ...promoted, allowedSubstitutions: [alternative] }))
  await expect.element(weight('Жим')).toHaveValue('75')
  const reason = card('Жим').getByLabelText('Причина замены')
  await expect.element(reason).toHaveValue('Тренер сменил основное упражнение')
  await visit.rerender(show(bench))
  await expect.element(reason).not.toBeInTheDocument()
  await expect.element(weight('Жим')).toHaveValue('75')

  await visit.rerender(show({ ...promoted, allowedSubstitutions: [] }))
  await expect.element(card(exerciseName)).toHaveTextContent('Введённые подходы относятся к «Жим»')
  await expect.element(weight(exerciseName)).toHaveValue('80')
  await expect.element(button('Завершить')).toBeDisabled()
  await visit.rerender(show(bench))
  await expect.element(weight('Жим')).toHaveValue('75')
})

test('they do so, too, when the day of the workout becomes known after its exercises', async () => {
  const scope = auth.durableAuthorizationScopeId ?? ''
  const place = { mode: 'trainer', programId: program.id, dayId: day.id, date } as const
  const bench = { ...exercise('Жим', 1), originalExerciseId: 'bench' }
  // `exercises` tells for which exercise the sets were typed; compared with the promoted entry, it
  // reveals that the 75 belongs to the bench press.
  writeDraft(toDraftKey(scope, place), {
    ...emptyDraft(),
    sets: { Жим: [createSet({ weight: 75, reps: 8 })] },
    exercises: { Жим: bench },
  })
  const { exerciseId: originalExerciseId, exerciseName } = dumbbellPress
  const promoted = { ...bench, originalExerciseId, exerciseName, allowedSubstitutions: [] }
  // `learnDate` never settles, so the day stays unknown and the planned 80 is shown. Once the prop
  // is taken away, `date` holds, the draft is found and the notice appears.
  const visit = await open(
    trainerScope,
    { ...day, exercises: [promoted] },
    {},
    () => new Promise(() => undefined),
  )
  await expect.element(weight(exerciseName)).toHaveValue('80')
  await visit.rerender({ learnDate: undefined })
  await expect.element(card(exerciseName)).toHaveTextContent('Введённые подходы относятся к «Жим»')
})

// The plan loses Жим while its field has the focus. The card must stay in place with the same
// input, survive a new visit through the draft, and go only after the result is recorded.
test('an exercise that is removed under typing hands stays until it is recorded', async () => {
  const visit = await open(clientScope)
  await weight('Жим').fill('75')
  const without = { ...day, exercises: [exercise('Тяга', 1)] }
  await visit.rerender({ day: without })
  await expect.element(card('Жим')).toHaveTextContent('Упражнения больше нет в программе')
  // Focus would be lost if the card were drawn anew or moved in the page, and the person would be
  // typing into nothing.
  await expect.element(weight('Жим')).toHaveFocus()
  await expect.element(page.getByRole('article').first()).toHaveTextContent('Жим')
  expect(cardButton('Жим', 'Позже').elements()).toEqual([])
  await visit.unmount()

  const next = await open(clientScope, without)
  await expect.element(weight('Жим')).toHaveValue('75')
  await cardButton('Жим', 'Выполнено').click()
  await expect.element(cardButton('Жим', 'Выполнено')).not.toBeInTheDocument()
  await button('Завершить').click()
  await expect.element(page.getByRole('listitem').getByText('Жим')).toBeVisible()
  const ops = await getOpsForScope(auth.durableAuthorizationScopeId ?? '')
  expect(ops).toMatchObject([{ body: { exerciseEntryId: 'Жим', sets: [{ weight: 75 }, {}, {}] } }])
  await next.unmount()

  await open(clientScope, without)
  // The wait for Тяга makes sure that the cards are drawn before Жим is found missing.
  await expect.element(card('Тяга')).toBeVisible()
  expect(card('Жим').elements()).toEqual([])
})

// Typed figures would be lost, so the removal is confirmed in the dialog, which is rendered apart
// from the screen.
test('an exercise that was removed can be dropped with all that was entered', async () => {
  await render(ConfirmDialog)
  const visit = await open(clientScope)
  await weight('Жим').fill('75')
  await visit.rerender({ day: { ...day, exercises: [exercise('Тяга', 1)] } })
  await cardButton('Жим', 'Убрать').click()
  await page.getByRole('alertdialog').getByRole('button', { name: 'Убрать' }).click()
  await expect.element(card('Жим')).not.toBeInTheDocument()
})
