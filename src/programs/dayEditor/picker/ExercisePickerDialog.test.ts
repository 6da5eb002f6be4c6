/*
 * Runs the picker in a browser against a fake service whose state lives in module variables.
 * Before each test they are reset, the service is started and Page is mounted with the picker
 * requested. Page loads the program and passes it to Editor, which provides the scope that the
 * dialog needs. Tests act through the page, then compare what was sent (bodies), stored (entries,
 * library) and reported by the dialog (opened). Setting hitch before an action makes one matching
 * request wait or fail.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, ref, shallowRef, toRef } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { createAppQueryClient } from '@/core/queryClient'
import { ExerciseType } from '@/domain/exercise'
import type { AssignedProgram } from '@/domain/program'
import { startFakeService } from '@/testing/fakeService'
import { toast } from '@/ui/toast'

import { useAssignedProgram } from '../../queries'
import { entriesOf } from '../entries/entries.fixture'
import { useClientProgramScope } from '../programScopes'
import { provideDayEditorScope } from '../scope'
import ExercisePickerDialog, { type PickerRequest } from './ExercisePickerDialog.vue'

/**
 * None of these has the key systemExerciseId. An exercise without it counts as a base exercise in
 * usePicks, so the plank is copied before it is added, while beforeEach gives the key to the two
 * in the library.
 */
const squat = { id: 'squat', name: 'Присед', exerciseTypeId: 1, muscleGroups: [] }
const running = { id: 'running', name: 'Бег', exerciseTypeId: 2, muscleGroups: [] }
const plank = { id: 'plank', name: 'Планка', exerciseTypeId: 3, muscleGroups: [] }

const PROGRAM = 'programs/program'
const ADD = `POST ${PROGRAM}/days/upper/exercises`
const CLONE = 'POST system-exercises/plank/clone'

let library: {
  id: string
  name: string
  muscleGroups: object[]
  systemExerciseId?: string | null
}[]
let entries: { id: string; originalExerciseId?: unknown; allowedSubstitutions: object[] }[]
/** Entries of templates don't say which exercise they are for. */
let isTemplate: boolean
/** A request that fails or waits once, before or after its work is done. */
let hitch: { request: string; isDone?: boolean; answer?: Promise<unknown> } | undefined
/**
 * Bodies of POST requests whose work was done, except cloning. A request that hitch refuses
 * outright leaves nothing here.
 */
let bodies: unknown[]

/**
 * Changes the state and returns the answer's body. An addition is answered with the program
 * instead of the new entry's id, so the entry has to be found by comparing plans.
 */
function work(request: string, body: { exerciseId?: string }, term = ''): unknown {
  if (request === CLONE) {
    library.push({ ...plank, id: 'copy', systemExerciseId: 'plank' })
    return 'copy'
  }
  if (request.startsWith('POST')) bodies.push(body)
  if (request === ADD) {
    const id = `entry ${entries.length}`
    const { name, muscleGroups } = library.find((own) => own.id === body.exerciseId) ?? plank
    // Without the key, an entry can only be recognised by its other fields.
    const source = isTemplate ? {} : { originalExerciseId: body.exerciseId }
    const exercise = { exerciseName: name, exerciseTypeId: 3, muscleGroups }
    entries.push({ id, ...source, ...exercise, allowedSubstitutions: [] })
  }
  const lists: Record<string, object[]> = {
    'GET exercises': library.slice(0, 2), // copies are on a later page
    'GET exercises?searchTerm': library,
    'GET system-exercises': [plank],
    'GET system-exercises?searchTerm': [],
  }
  // Searches the whole exercise as JSON, and case matters. The Cyrillic "е" finds both Присед and
  // Бег, while "Бег" leaves one row.
  const items = lists[request]?.filter((exercise) => JSON.stringify(exercise).includes(term))
  if (items) return { items, totalCount: items.length, pageSize: 50 }
  return { id: 'program', duration: {}, trainingDays: [{ id: 'upper', exercises: entries }] }
}

const picker = page.getByRole('dialog')
const row = (name: string) => picker.getByRole('button', { name })
/**
 * Bound to the dialog as its model: an object asks for the picker, null closes it.
 */
const request = shallowRef<PickerRequest | null>(null)
const opened = ref<string[]>([])

const Editor = defineComponent(
  (props: { program: AssignedProgram }) => {
    provideDayEditorScope(useClientProgramScope(toRef(props, 'program')))
    return () =>
      props.program.trainingDays.map((day) =>
        h(ExercisePickerDialog, {
          day,
          modelValue: request.value,
          'onUpdate:modelValue': (value) => (request.value = value),
          onAdded: ({ id }) => void opened.value.push(id),
        }),
      )
  },
  { props: ['program'] },
)

/**
 * Renders nothing until the program has arrived, so Editor can create its scope from a program
 * that is there.
 */
const Page = defineComponent(() => {
  const { data } = useAssignedProgram('program')
  return () => data.value && h(Editor, { program: data.value })
})

beforeEach(async () => {
  library = [squat, running].map((exercise) => ({ ...exercise, systemExerciseId: null }))
  entries = []
  isTemplate = false
  hitch = undefined
  bodies = []
  opened.value = []
  request.value = { typeId: ExerciseType.Strength }
  await startFakeService(async (sent) => {
    const { pathname, searchParams } = new URL(sent.url)
    const path = pathname.replace('/api/v1.0/', '')
    // The name only tells that there is a search term. The term is passed separately, so a hitch
    // on a search catches whichever text is sent next.
    const name = `${sent.method} ${path}${searchParams.has('searchTerm') ? '?searchTerm' : ''}`
    const body = sent.method === 'GET' ? {} : await sent.json()
    const term = searchParams.get('searchTerm') ?? ''
    // Without the whole catalogue, in which the picker would search on the device.
    const isCatalogue = name === 'GET exercises' && searchParams.get('pageSize') === '50'
    if (isCatalogue) return new Response(null, { status: 500 })
    if (hitch?.request !== name) return work(name, body, term)
    const { isDone, answer } = hitch
    // Cleared before anything is awaited, so that a repeated request gets a normal answer. Tests
    // also read it to see that the request has arrived.
    hitch = undefined
    if (isDone) work(name, body)
    // An answer that resolves to undefined does the work only now, after the wait. Together with
    // isDone it has to resolve to a response, or the work would be done twice.
    return answer ? ((await answer) ?? work(name, body, term)) : new Response(null, { status: 500 })
  })
  const queryClient = createAppQueryClient()
  await render(Page, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
})

test('a double click adds an exercise once, and its entry opens', async () => {
  await row('Присед').dblClick()
  await expect.element(picker).not.toBeInTheDocument()
  await expect.poll(() => entries).toHaveLength(1)
  expect(opened.value).toHaveLength(1)
})

/** Delays the next search result until the returned function is called. */
function holdSearch(): () => void {
  // A promise runs its executor at once, so this is already replaced by resolve when the function
  // returns it.
  let answer: () => void = () => {}
  hitch = {
    request: 'GET exercises?searchTerm',
    answer: new Promise<void>((resolve) => (answer = resolve)),
  }
  return answer
}

// With "Бег" a single row is left, and Enter takes it. With "е" there are two: the first key only
// leads to Присед, then a second arrow moves on to Бег, or a second Enter takes Присед.
test.each([
  ['Бег', '{Enter}', 'running'],
  ['е', '{ArrowDown}{ArrowDown}{Enter}', 'running'],
  ['е', '{Enter}{Enter}', 'squat'],
])('who types %s%s is quicker than the list, and gets %s', async (text, keys, id) => {
  await expect.element(row('Присед')).toBeVisible()
  const answer = holdSearch()
  await picker.getByRole('searchbox').click()
  await userEvent.keyboard(text + keys)
  // The search has reached the service and is held there, so the keys are still waiting and
  // nothing may have been added.
  await vi.waitFor(() => expect(hitch).toBeUndefined())
  expect(bodies).toEqual([])
  answer()
  await expect.element(picker).not.toBeInTheDocument()
  await expect.poll(() => bodies).toEqual([expect.objectContaining({ exerciseId: id })])
})

test('keys that wait for the list are dropped when more is typed', async () => {
  await expect.element(row('Присед')).toBeVisible()
  const answer = holdSearch()
  await picker.getByRole('searchbox').click()
  // Enter waits for the results of "Б", and the letters after it empty the queue. If it were kept,
  // it would take the only row, Бег.
  await userEvent.keyboard('Б{Enter}ег')
  answer()
  await expect.element(row('Присед')).not.toBeInTheDocument()
  await expect.element(picker.getByRole('searchbox')).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(row('Бег')).toHaveFocus()
  expect(bodies).toEqual([])
})

// In the first case the copy exists although cloning reported a failure. In the second, cloning
// succeeds and the day refuses the copy. Both times the second pick has to find that copy.
test.each([
  ['nobody heard of the copy', { request: CLONE, isDone: true }],
  ['the copy was refused by the day', { request: ADD }],
])('a base exercise that is picked again comes once: %s', async (_, failure) => {
  const tellFailure = vi.fn()
  setErrorToaster(tellFailure)
  hitch = failure
  await row('Планка').click()
  await expect.poll(() => tellFailure).toHaveBeenCalled()
  request.value = { typeId: ExerciseType.Mobility }
  await row('Планка').click()
  await expect.element(picker).not.toBeInTheDocument()
  await expect.poll(() => entries.map((entry) => entry.originalExerciseId)).toEqual(['copy'])
  // Squat, running and a single copy: the second pick didn't clone again.
  expect(library).toHaveLength(3)
  // The values typed for the refused exercise are restored.
  expect(opened.value).toHaveLength(2)
  // The refused entry and its successor share one temporary id, which usePicks keeps in
  // refusedIds.
  expect(new Set(opened.value).size).toBe(1)
})

test('a template finds the trainer’s own copy, which has other muscle groups by now', async () => {
  const success = vi.spyOn(toast, 'success')
  isTemplate = true
  // The stored entry will have these muscle groups, not those of the picked row, and as a
  // template's entry it doesn't name its exercise. It is only recognised if the comparison uses
  // the copy.
  const muscleGroups = [{ id: 5, name: 'Пресс' }]
  library.push({ ...plank, id: 'copy', systemExerciseId: 'plank', muscleGroups })
  await row('Планка').click()
  await expect.poll(() => success).toHaveBeenCalledWith('Планка добавлено')
  expect(bodies).toMatchObject([{ exerciseId: 'copy' }])
  expect(library).toHaveLength(3)
})

test('an exercise whose answer is lost is found', async () => {
  const success = vi.spyOn(toast, 'success')
  // The entry is stored before the 503 is sent, so sending the addition again without looking
  // would make a second one.
  hitch = {
    request: ADD,
    isDone: true,
    answer: Promise.resolve(new Response(null, { status: 503 })),
  }
  await row('Присед').click()
  await expect.poll(() => success).toHaveBeenCalledWith('Присед добавлено')
  expect(entries).toHaveLength(1)
})

test.each([
  ['closes the picker', () => void (request.value = null), false],
  ['looks for another exercise', () => picker.getByRole('searchbox').fill('жим'), true],
])('who %s while an alternative is added is left alone', async (_, goOn, staysOpen) => {
  const success = vi.spyOn(toast, 'success')
  let answer: (body: string) => void = () => {}
  // Caught only if the target's id is "m", since the path contains it.
  hitch = {
    request: `${ADD}/m/substitutions`,
    answer: new Promise((resolve) => (answer = resolve)),
  }
  for (const target of entriesOf('m')) request.value = { target }
  await row('Присед').click()
  // The row is disabled while its alternative is being added, which proves that the user goes on
  // before the answer.
  await expect.element(row('Присед')).toHaveAttribute('aria-disabled', 'true')
  await goOn()
  answer('alternative')
  await vi.waitFor(() => expect(success).toHaveBeenCalledWith('Присед добавлено в альтернативы'))
  // The late success must neither reopen a closed picker nor close one that is in use again.
  expect(request.value !== null).toBe(staysOpen)
  expect(opened.value).toEqual([])
})

const ownWork = { exerciseId: 'running', durationSeconds: 1200, individualSetPrescriptions: [] }

// The second body is compared in full: for the same type nothing but the exercise's id is sent.
test.each([
  ['another type has its own prescription', 'Бег', expect.objectContaining(ownWork)],
  ['the same type follows the main exercise', 'Присед', { exerciseId: 'squat' }],
])('an alternative of %s', async (_, name, body) => {
  for (const target of entriesOf('main')) request.value = { target }
  await row(name).click()
  await expect.element(picker).not.toBeInTheDocument()
  expect(bodies).toEqual([body])
  expect(opened.value).toEqual([])
})
