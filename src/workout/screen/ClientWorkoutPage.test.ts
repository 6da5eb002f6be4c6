/*
 * Runs the client's workout page in a browser against a fake service and a real IndexedDB queue,
 * and checks both what the cards show and what gets queued. The service reports no results for the
 * day, so recorded exercises on the screen come from the queue, and typed values from the draft.
 * open() signs in, lets a test prepare the device, and only then shows the page. The exercises and
 * the feedback mode are shared variables that the fake service reads when it answers, so a test
 * must change them before it calls open().
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { deleteDB } from 'idb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { createMemoryHistory, createRouter } from 'vue-router'

import { setErrorToaster } from '@/core/errorToast'
import {
  compareAndSwapOpForOwner,
  describeWrites,
  enqueueOutboxOp,
  getOpsForScope,
  type OutboxOwner,
} from '@/core/outbox'
import { createAppQueryClient } from '@/core/queryClient'
import { ExerciseType } from '@/domain/exercise'
import { emptyPrescription } from '@/domain/prescription'
import { ClientFeedbackMode, type ProgramDayEntry } from '@/domain/program'
import type { AuthStore } from '@/identity/authStore'
import { dumbbellPress } from '@/programs/entry.fixture'
import { signInAsTrainer } from '@/testing/fakeSession'
import AppToaster from '@/ui/AppToaster.vue'
import { toast } from '@/ui/toast'

import type { StoredDraft } from '../drafts/content'
import { emptyDraft, toDraftKey, writeDraft } from '../drafts/storage'
import { workoutWrites } from '../offlineWrites'
import { MEDIA_EXPIRED_MESSAGE } from '../results/queuedWrite'
import { createSet } from '../sets.fixture'
import { button, card, cardButton, exercise, weight } from './cards.fixture'
import ClientWorkoutPage from './ClientWorkoutPage.vue'

/**
 * The address, the drafts and the queued bodies must agree on this date, or the page would look
 * for them under another day.
 */
const DATE = '2030-05-01'
/**
 * An exercise that is measured by holding: three sets of 25 seconds, with neither weight nor
 * repetitions planned.
 */
const stretch = {
  ...exercise('Растяжка', 3),
  exerciseTypeId: ExerciseType.Mobility,
  prescription: { ...emptyPrescription(), sets: 3, holdSeconds: 25 },
}
const program = {
  id: 'spring',
  name: 'Весна',
  trainerComments: [],
  allowClientAdHocSubstitutions: true,
  clientAdHocSubstitutionFeatureAvailable: true,
}
const chest = { id: 'chest', name: 'Грудь', order: 1 }
/** The day's exercises in the fake service. */
let exercises: ProgramDayEntry[]
let clientFeedbackModeId: ClientFeedbackMode

describeWrites([workoutWrites])

let auth: AuthStore

/** Stores a draft on the device before the page is opened. */
const keepDraft = (content: Partial<StoredDraft>) => (owner: OutboxOwner) => {
  // These four values form the draft's key together with the authorization scope, so they must
  // name the same workout as the address in open().
  const place = { mode: 'client', programId: 'spring', dayId: 'chest', date: DATE } as const
  writeDraft(toDraftKey(owner.authorizationScopeId, place), { ...emptyDraft(), ...content })
}
const film = { storageKey: 'video/a.mp4', contentType: 'video/mp4', fileSize: 9 }

/**
 * The preparation needs the scope of the signed-in person, so it runs after signing in, and it
 * must be finished before the page is rendered, since the page reads drafts and queue from the
 * device.
 */
async function open(prepare: (owner: OutboxOwner) => unknown = () => undefined): Promise<void> {
  // Deloads that the page posts are kept for this one page and returned with the program, so
  // reading it again shows the choice.
  const workoutDeloads: unknown[] = []
  const session = await signInAsTrainer((path, body) => {
    if (path === 'my/program/spring/deload') workoutDeloads.push(body)
    const trainingDays = [{ ...chest, exercises }]
    if (path === 'my/program/spring') {
      return Response.json({ ...program, clientFeedbackModeId, trainingDays, workoutDeloads })
    }
    if (path.startsWith('my/workout-results/day-results')) return Response.json([])
    // Other paths get undefined, which leaves them to the fake session.
    return path === 'my/trainer' ? Response.json({ telegramHandle: null }) : undefined
  })
  auth = session.auth
  await prepare({
    identityId: 'marina',
    authorizationScopeId: auth.durableAuthorizationScopeId ?? '',
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/workout/:programId/:dayId', name: 'c-workout', component: ClientWorkoutPage },
      { path: '/training', name: 'c-training', component: ClientWorkoutPage },
    ],
  })
  // Awaited before rendering, so that the page finds the program, the day and the date in its
  // route from the start.
  await router.push(`/workout/spring/chest?date=${DATE}`)
  // A new client for each page keeps cached answers of one test out of the next.
  const queryClient = createAppQueryClient()
  await render(AppToaster, { props: { position: 'top-center' } })
  await render(ClientWorkoutPage, {
    global: { plugins: [session.pinia, router, [VueQueryPlugin, { queryClient }]] },
  })
  // This card shows that the program has loaded. A test that replaces the exercises must therefore
  // keep 'Тяга' among them.
  await expect.element(card('Тяга')).toBeVisible()
}

beforeEach(async () => {
  // A new array each time, since one of the tests pushes an exercise into it.
  exercises = [exercise('Жим', 1), exercise('Тяга', 2), stretch]
  clientFeedbackModeId = ClientFeedbackMode.Simple
  setErrorToaster((text) => toast.error(text))
  // IndexedDB outlives a test, and writes left in it would be counted by the next one.
  await deleteDB('palvano-outbox')
})
afterEach(() => {
  auth.$dispose()
  // Also puts back the spied IndexedDB method when a test fails before it could do so itself.
  vi.restoreAllMocks()
  vi.useRealTimers()
})

test('an exercise that could not be stored stays open, and the next finish records it', async () => {
  await open()
  await weight('Жим').fill('70')
  await weight('Тяга').fill('60')
  // Taken before the spy replaces it, so that the mock can hand the other writes to the real
  // method.
  const { put } = IDBObjectStore.prototype
  const store = vi.spyOn(IDBObjectStore.prototype, 'put')
  // A function and not an arrow, because the real put must be called on the object store that the
  // caller used.
  store.mockImplementation(function (this: IDBObjectStore, ...[write, key]) {
    // Only the write for 'Жим' fails, as if the device were full, so one finish has both a success
    // and a failure.
    const isFull = JSON.stringify(write).includes('"exerciseEntryId":"Жим"')
    if (isFull) throw new DOMException('', 'QuotaExceededError')
    return put.call(this, write, key)
  })
  await button('Завершить').click()
  await expect
    .element(page.getByText('Неотправленные упражнения остались в черновике'))
    .toBeVisible()
  const success = page.getByText('Записано 1 упражнение')
  await expect.element(success).toBeInTheDocument()
  await expect.element(weight('Тяга')).not.toBeInTheDocument()
  // The typed 70 is still there, so the failed write has not cost the person any input.
  await expect.element(weight('Жим')).toHaveValue('70')
  store.mockRestore()
  await button('Завершить').click()
  await expect.element(page.getByText('Тренировка завершена!')).toBeVisible()
  await expect.element(success).not.toBeInTheDocument()
  const ops = await getOpsForScope(auth.durableAuthorizationScopeId ?? '')
  // One write for each of the two filled exercises: the second finish has not queued 'Тяга' again,
  // and the untouched 'Растяжка' has left nothing.
  expect(ops.map(({ body }) => body)).toHaveLength(2)
})

test('an exercise that was done without a word is queued with the sets of its card', async () => {
  await open()
  for (const name of ['Жим', 'Растяжка']) await cardButton(name, 'Выполнено').click()
  // Waiting for the counter makes sure that both writes are done before the queue is read.
  await expect.element(page.getByText('2/3')).toBeVisible()
  const ops = await getOpsForScope(auth.durableAuthorizationScopeId ?? '')
  const done = (exerciseEntryId: string, set: object) => ({
    path: 'my/workout-results',
    body: { exerciseEntryId, status: 1, sets: [set, set, set] },
  })
  // Sorted by capture time, so the check doesn't depend on the order in which the store returns
  // the writes. The three sets in each body must match in number too.
  expect(ops.toSorted((a, b) => a.capturedAt.localeCompare(b.capturedAt))).toMatchObject([
    done('Жим', { weight: 80, reps: 12 }),
    done('Растяжка', { holdSeconds: 25 }),
  ])
})

test('neither a note nor a replacement is left behind by the finish', async () => {
  await open()
  await weight('Жим').fill('70')
  await cardButton('Тяга', 'Заметка').click()
  await card('Тяга').getByLabelText('Заметка').fill('Болит спина')
  await button('Завершить').click()
  // The finish is held back by a note without sets, and the card concerned is scrolled into view.
  await expect.element(page.getByText(/«Тяга» есть заметка, но нет подходов/)).toBeVisible()
  await expect.element(card('Тяга').getByRole('heading')).toBeInViewport()
  // Clearing the note removes the first objection, so that the next finish can only stumble over
  // the replacement.
  await card('Тяга').getByLabelText('Заметка').fill('')
  await cardButton('Тяга', 'Альтернативы').click()
  await card('Тяга')
    .getByRole('button', { name: /^Жим гантелей/ })
    .click()
  // From here on the card is found by the name of the replacement and no longer by 'Тяга'.
  await card('Жим гантелей').getByLabelText('Причина замены').fill('Занято')
  await button('Завершить').click()
  const objection = page.getByText(/«Жим гантелей» выбрана замена, но нет подходов/)
  await expect.element(objection).toBeVisible()
  // A skip settles the exercise without sets, so the same finish now goes through.
  await cardButton('Жим гантелей', 'Пропуск').click()
  await button('Завершить').click()
  await expect.element(page.getByText('Тренировка завершена!')).toBeVisible()
  await expect.element(objection).not.toBeInTheDocument()
})

test('what was typed stays while the workout becomes a light one and its order changes', async () => {
  await open()
  await weight('Жим').fill('70')
  await cardButton('Жим', 'Позже').click()
  await expect.element(page.getByRole('article').last()).toHaveTextContent('Жим')
  await button('Разгрузочная').click()
  await button('Другое').click()
  // The untouched card follows the light workout and shows 65, while the typed 70 in the other one
  // is not recalculated.
  await expect.element(weight('Тяга')).toHaveValue('65')
  await expect.element(weight('Жим')).toHaveValue('70')
})

test('the finish records what stands ready as far as the card shows it', async () => {
  const press = exercise('Жим', 1)
  // One planned set with both an RPE and an RIR, so that the queued set shows which of the two was
  // taken from the card.
  const prescription = { ...press.prescription, sets: 1, rpe: 8, rir: 2 }
  exercises = [{ ...press, prescription }, exercise('Тяга', 2)]
  clientFeedbackModeId = ClientFeedbackMode.Advanced
  // Nothing is typed in this test: the video in the draft is what makes the finish record the card
  // with its planned values.
  await open(keepDraft({ attachments: { Жим: [film] } }))
  await cardButton('Жим', 'RIR').click()
  await button('Завершить').click()
  await expect.element(page.getByText('Тренировка завершена!')).toBeVisible()
  const [op] = await getOpsForScope(auth.durableAuthorizationScopeId ?? '')
  const sets = [{ ...createSet({ weight: 80, reps: 12, rpe: 8 }), feedbackModeId: 2 }]
  expect(op?.body).toMatchObject({ exerciseEntryId: 'Жим', sets })
})

test('a film alone records no free choice of which nothing is planned', async () => {
  // The plan says that there are two sets but gives no weight, repetitions or time, so there is
  // nothing to record in place of typed values.
  const prescription = { ...emptyPrescription(), sets: 2 }
  exercises.push({ ...exercise('Отжимания', 4), allowedSubstitutions: [], prescription })
  // Drops the three fields that describe the alternative's place in the plan and keeps those of
  // the exercise itself. The underscore names are unused.
  const { id: _, order: __, prescriptionOverride: ___, ...performedExercise } = dumbbellPress
  const picked = { adHocExerciseId: 'x', substitutionReason: 'Занято', performedExercise }
  const attachments = { Отжимания: [film] }
  await open(keepDraft({ substitutions: { Отжимания: picked }, attachments }))
  await cardButton('Жим гантелей', 'Выполнено').click()
  const refusal = page.getByText('Заполните хотя бы один результат перед сохранением видео')
  await expect.element(refusal).toBeVisible()
  // Repetitions in a single set are enough for the same button to save the result.
  await card('Жим гантелей').getByLabelText('Подход 1, повторения').fill('8')
  await cardButton('Жим гантелей', 'Выполнено').click()
  await expect.element(page.getByText(/^Результат сохранён/)).toBeVisible()
})

test('a completion that was queued without its sets shows those of the plan', async () => {
  await open(async (owner) => {
    const { opId } = await enqueueOutboxOp({
      ...owner,
      path: 'my/workout-results/complete-from-prescription',
      body: {
        programId: 'spring',
        trainingDayId: 'chest',
        exerciseEntryId: 'Жим',
        recordedDate: DATE,
      },
      dedupeKey: 'press',
      capturedAt: new Date().toISOString(),
    })
    // Marks the write as refused after it was queued, so that the card has a reason to show next
    // to the planned sets.
    await compareAndSwapOpForOwner(
      owner.identityId,
      owner.authorizationScopeId,
      opId,
      undefined,
      (op) => ({ ...op, status: 'failed', lastError: 'Отказано' }),
    )
  })
  // The volume of the plan: 3 sets of 12 repetitions with 80 kg make 2880. The \s also matches a
  // no-break space, which number formatting may put between the digits.
  await expect.element(page.getByText(/^2\s880\sкг$/)).toBeVisible()
  await expect.element(card('Жим').getByText('Отказано')).toBeVisible()
  await cardButton('Жим', 'Изменить').click()
  await expect.element(weight('Жим')).toHaveValue('80')
})

test('a result whose video has expired stays open until it has a new one', async () => {
  // The capture time lies years back, which is what makes the video count as expired, while the
  // recorded date is still that of the open workout.
  await open((owner) =>
    enqueueOutboxOp({
      ...owner,
      path: 'my/workout-results',
      body: {
        programId: 'spring',
        trainingDayId: 'chest',
        exerciseEntryId: 'Жим',
        recordedDate: DATE,
        status: 1,
        sets: [createSet({ weight: 70, reps: 8 })],
        attachmentKeys: [{ storageKey: 'video/a.mp4', contentType: 'video/mp4', fileSize: 9 }],
      },
      dedupeKey: 'press',
      capturedAt: '2020-05-01T10:00:00.000Z',
    }),
  )
  await cardButton('Жим', 'Изменить').click()
  await weight('Жим').fill('75')
  await cardButton('Жим', 'Сохранить').click()
  await expect.element(page.getByRole('listitem').getByText(MEDIA_EXPIRED_MESSAGE)).toBeVisible()
  // The refused save leaves the card open with the new 75 and doesn't fall back to the queued 70.
  await expect.element(weight('Жим')).toHaveValue('75')
})

test.each([
  ['a workout that was only opened asks for its day', '', 1],
  ['one that has begun goes on undisturbed', '70', 0],
])('at midnight, %s', async (_, typed, notices) => {
  // Only Date is faked. Timers keep running, so the waiting assertions still work. Months count
  // from 0, so 4 is May.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date(2030, 4, 1, 23, 59) })
  await open()
  if (typed) await weight('Жим').fill(typed)
  vi.setSystemTime(new Date(2030, 4, 2, 0, 1))
  // The clock has jumped without any time passing, so this event gives the page its occasion to
  // look at the date again.
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.element(page.getByText('Весна · 1 мая')).toBeVisible()
  // elements() counts at once without retrying, so the awaited line before it has to come first.
  expect(page.getByText('Запись за 1 мая').elements()).toHaveLength(notices)
})

// The numbers are the expected notices and buttons: the notice appears in both cases, but the
// offer to record for today is gone once sets were typed.
test.each([
  ['without typed sets', {}, 1, 1],
  ['with typed sets', { sets: { Жим: [createSet({ weight: 70, reps: 8 })] } }, 1, 0],
])(
  'a workout of another day %s says where it is recorded',
  async (_, content, notices, buttons) => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2030, 4, 1, 18) })
    await open((owner) => {
      keepDraft(content)(owner)
      // Moves the clock after the draft was stored and before the page opens, so the page meets a
      // draft from three days ago.
      vi.setSystemTime(new Date(2030, 4, 4, 10))
    })
    expect(page.getByText('Запись за 1 мая').elements()).toHaveLength(notices)
    expect(button('Записать за сегодня').elements()).toHaveLength(buttons)
  },
)
