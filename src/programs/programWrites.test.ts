/*
 * Runs the program mutations and queries against a fake service and checks what screens show while
 * a write is running, after it and when it fails. The fake answers writes without changing its
 * state, so the tests set `stored` themselves to what the service would have by then. Holding back
 * single answers fixes the order in which they arrive. Most checks compare the program with the
 * launch list, because a change has to appear in both.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'

import { setErrorToaster } from '@/core/errorToast'
import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import {
  useAddTrainingDay,
  useRemoveTrainingDay,
  useReorderTrainingDays,
  useUpdateTrainingDay,
} from './dayMutations'
import { useLaunchAhead, useWorkoutLaunch } from './launchQuery'
import { useAddTrainerComment, useUpdateExerciseNote } from './mutations'
import { clientPlans } from './plans'
import { useAssignedProgram, useKnownProgram } from './queries'

/**
 * The order follows from the letter: A is 1 and C is 3. Any other id gives 0, so tests that add a
 * day D set its order themselves.
 */
const createDay = (id: string, note: string | null = null) => ({
  id,
  name: id,
  order: 'ABC'.indexOf(id) + 1,
  dayOfWeek: 1,
  timesPerWeek: null,
  exercises: [{ id: `${id}-press`, exerciseGroupId: null, order: 1, note }],
})

/** The service's state. Day A was trained last, so B is next. */
let stored: { days: object[]; comments: object[] }
let errors: string[]
/** Delayed answers by request. */
let held: Map<string, Promise<unknown>>

/** Delays the next such request until the returned function is called. */
function hold(request: string): (answer: unknown) => void {
  // The promise runs its callback at once, so the real resolver is in place before the function
  // returns.
  let answer: (answer: unknown) => void = () => undefined
  held.set(request, new Promise((resolve) => (answer = resolve)))
  return answer
}

/**
 * Both answers are built from the same days, so a difference between the two lists on a screen
 * comes from the client code. Any path but `workout-launch` is answered with the program.
 */
function read(path: string): unknown {
  const trainingDays = stored.days
  if (path !== 'workout-launch') {
    const [clientId, duration] = ['anna', {}]
    return { id: 'p', clientId, duration, trainingDays, trainerComments: stored.comments }
  }
  const result = { recordedDate: '2026-03-02', createdOnUtc: '2026-03-02T10:00:00Z' }
  const resultsByDay = [{ dayId: 'A', results: [result] }]
  return { clients: [{ program: { id: 'p', trainingDays }, resultsByDay, nextDayId: 'B' }] }
}

beforeEach(async () => {
  stored = { days: ['A', 'B', 'C'].map((id) => createDay(id)), comments: [] }
  errors = []
  held = new Map()
  setErrorToaster((text) => errors.push(text))
  await startFakeService(({ method, url }) => {
    const path = url.split('/api/v1.0/')[1] ?? ''
    const request = `${method} ${path}`
    // A held answer serves one request and is removed when that request arrives. An empty `held`
    // therefore tells a test that the request has reached the service, though it may still be
    // unanswered.
    const answer = held.get(request)
    held.delete(request)
    return answer ?? (method === 'GET' ? read(path) : new Response(null, { status: 204 }))
  })
})

async function open() {
  const { result, queryClient } = await openScreen(() => ({
    program: useAssignedProgram('p'),
    launch: useWorkoutLaunch(),
    add: useAddTrainingDay(clientPlans),
    remove: useRemoveTrainingDay(clientPlans),
    update: useUpdateTrainingDay(clientPlans, 'Не удалось переименовать день'),
    reorder: useReorderTrainingDays(clientPlans),
    writeNote: useUpdateExerciseNote(),
    comment: useAddTrainerComment(),
  }))
  // Lets the first reads finish, so that an answer held by a test afterwards applies to a later
  // request.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  const { program, launch } = result
  const names = (days: readonly { name: string; order: number }[] = []) =>
    days.map(({ order, name }) => `${order}${name}`).join(' ')
  /** The days of the program and of `workout-launch`, and the next day. */
  const show = () => {
    const [card] = launch.data.value?.clients ?? []
    return [
      names(program.data.value?.trainingDays),
      names(card?.program.trainingDays),
      card?.nextDayId,
    ]
  }
  return { ...result, queryClient, show }
}

type Screen = Awaited<ReturnType<typeof open>>
const programId = 'p'
const schedule = { dayOfWeek: 1, timesPerWeek: null }

// The columns are the name, the write, the request to hold, the expected days and the next day.
// The next day is the one after A, which was trained last: C once B is removed, and also C in the
// order B, A, C. A new name leaves it at B.
test.each<[string, (screen: Screen) => void, string, string, string]>([
  [
    'a removed day',
    ({ remove }) => remove.mutate({ programId, dayId: 'B' }),
    'DELETE programs/p/days/B',
    '1A 2C',
    'C',
  ],
  [
    'a new name',
    ({ update }) => update.mutate({ programId, dayId: 'C', data: { name: 'Ноги', ...schedule } }),
    'PUT programs/p/days/C',
    '1A 2B 3Ноги',
    'B',
  ],
  [
    'another order',
    ({ reorder }) => reorder.mutate({ programId, orderedDayIds: ['B', 'A', 'C'] }),
    'PUT programs/p/days/order',
    '1B 2A 3C',
    'C',
  ],
])(
  '%s shows at once, everywhere, and goes when refused',
  async (name, write, request, days, next) => {
    const screen = await open()
    const refuse = hold(request)
    write(screen)
    await vi.waitFor(() => expect(screen.show()).toEqual([days, days, next]))
    // The expected change is shown without being put into the cached answer, so a refusal leaves
    // nothing to restore there.
    const cached = screen.queryClient.getQueryData(queryKeys.programs.assignedDetail('p'))
    expect(cached).toMatchObject({ trainingDays: stored.days }) // the stored answer

    refuse(Response.json({ detail: `${name} нельзя` }, { status: 400 }))
    // The service's own explanation is shown here. Without one, as in the next test, the text
    // given to the hook appears.
    await vi.waitFor(() => expect(errors).toEqual([`${name} нельзя`]))
    expect(screen.show()).toEqual(['1A 2B 3C', '1A 2B 3C', 'B'])
  },
)

test('what is refused takes nothing along that has succeeded meanwhile', async () => {
  const { update, add, show, queryClient } = await open()
  const refuse = hold('PUT programs/p/days/A')
  update.mutate({ programId, dayId: 'A', data: { name: 'Ноги', ...schedule } })
  // The day has to be stored before the write ends, since the program is read again after it.
  stored.days = [...stored.days, { ...createDay('D'), order: 4 }]
  // Calls the returned function at once, so the request will be answered without delay.
  hold('POST programs/p/days')('D')
  await add.mutateAsync({ programId, data: { name: 'D', ...schedule } })
  expect(show()).toEqual(['1Ноги 2B 3C 4D', '1Ноги 2B 3C 4D', 'B'])
  // Read again before the service has the new name.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  // The answer just read still has the old name for A. The running rename must be applied on top
  // of it again.
  expect(show()).toEqual(['1Ноги 2B 3C 4D', '1Ноги 2B 3C 4D', 'B'])

  refuse(new Response(null, { status: 500 }))
  await vi.waitFor(() => expect(errors).toEqual(['Не удалось переименовать день']))
  // The refusal takes back the new name alone; day D, added meanwhile, stays.
  expect(show()).toEqual(['1A 2B 3C 4D', '1A 2B 3C 4D', 'B'])
})

test.each([
  ['was done all the same', 'Ноги', true],
  ['was not done', 'C', false],
])('a write whose answer is lost %s', async (_, storedName, isDone) => {
  const { update, program } = await open()
  const lose = hold('PUT programs/p/days/C')
  const data = { name: 'Ноги', ...schedule }
  const write = update.mutateAsync({ programId, dayId: 'C', data })
  // Sets what the service has when its answer gets lost: the new name if the write was done, the
  // old one if not. The mutation can find out by reading the program again, and succeeds or fails
  // accordingly.
  stored.days[2] = { ...createDay('C'), name: storedName }
  lose(new Response(null, { status: 503 }))
  // Turns the rejection into a value, so that both rows can be checked in the same way.
  const outcome = write.then(
    () => true,
    () => false,
  )
  await expect(outcome).resolves.toBe(isDone)
  await vi.waitFor(() => expect(program.data.value?.trainingDays[2]?.name).toBe(storedName))
})

test('an order that no longer fits, since another device has added a day, says so', async () => {
  const { reorder } = await open()
  stored.days = [...stored.days, { ...createDay('D'), order: 4 }]
  // A conflict gets its own message instead of the general one for a failed reordering, because
  // the three sent ids no longer cover the four stored days.
  hold('PUT programs/p/days/order')(new Response(null, { status: 409 }))
  reorder.mutate({ programId, orderedDayIds: ['B', 'A', 'C'] })
  await vi.waitFor(() =>
    expect(errors).toEqual(['Программа уже изменилась. Повторите перестановку.']),
  )
})

test('an emptied note whose answer is lost was deleted, whether the service leaves it out or not', async () => {
  const { writeNote } = await open()
  // This entry has no `note` field at all, while the write sets it to null. Both must count as the
  // same, or the lost answer would be reported as a failure.
  stored.days = stored.days.with(0, { ...createDay('A'), exercises: [{ id: 'A-press', order: 1 }] })
  hold('PUT programs/p/days/A/exercises/A-press/note')(new Response(null, { status: 503 }))
  const entry = { programId, dayId: 'A', entryId: 'A-press' }
  await writeNote.mutateAsync({ ...entry, data: { note: null } })
  expect(errors).toEqual([])
})

test('after a write no old value comes back, not even from an answer on its way', async () => {
  const { program, writeNote, queryClient } = await open()
  const notes: unknown[] = []
  // Without `immediate`, the watcher skips the value from before the write, so an old note in the
  // list can only have come back later.
  watch(program.data, (data) => notes.push(data?.trainingDays[0]?.exercises[0]?.note))
  const answerLate = hold('GET programs/p')
  void program.refetch()
  // Waits until the early read has reached the service, so that it is under way when the write
  // begins.
  await vi.waitFor(() => expect(held.size).toBe(0))
  const old = read('programs/p')
  // `with` returns a new array, so `old` keeps the day without the note.
  stored.days = stored.days.with(0, createDay('A', 'Беречь плечо'))
  // The first held answer is already taken, so this one is for the read that follows the write.
  const isRead = hold('GET programs/p')
  const entry = { programId, dayId: 'A', entryId: 'A-press' }
  await writeNote.mutateAsync({ ...entry, data: { note: 'Беречь плечо' } })
  // Both reads are still unanswered, so the new note must be visible without them.
  expect(notes.length).toBeGreaterThan(0)
  // The outdated answer arrives first, which is the order that could bring the old note back.
  answerLate(old)
  isRead(read('programs/p'))
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  expect(new Set(notes)).toEqual(new Set(['Беречь плечо']))
})

test('what was being read ahead when a write began does not pass for newer', async () => {
  const answerLate = hold('GET workout-launch')
  const { result, queryClient } = await openScreen(() => {
    useLaunchAhead(true, () => '/')
    return { program: useAssignedProgram('p'), reorder: useReorderTrainingDays(clientPlans) }
  })
  const { program, reorder } = result
  const listNames = () => program.data.value?.trainingDays.map(({ name }) => name)
  // The program is loaded and the read-ahead has reached the service, so its answer will hold the
  // order from before the write.
  await vi.waitFor(() => expect([listNames()?.length, held.size]).toEqual([3, 0]))
  const old = read('workout-launch')
  stored.days = ['B', 'A', 'C'].map((id, index) => ({ ...createDay(id), order: index + 1 }))
  await reorder.mutateAsync({ programId, orderedDayIds: ['B', 'A', 'C'] })
  const queryKey = queryKeys.programs.assignedDetail('p')
  await vi.waitFor(() => expect(queryClient.isFetching({ queryKey })).toBe(0))
  await new Promise((resolve) => setTimeout(resolve, 5)) // so that this answer is newer
  // The watcher reports later changes only, so the set starts with the current order. The
  // synchronous flush also catches an order that would be replaced within the same tick.
  const shown = new Set([listNames()?.join('')])
  watch(program.data, () => shown.add(listNames()?.join('')), { flush: 'sync' })
  // Answers with A, B, C after the program was read as B, A, C. By time of arrival alone, the old
  // order would win.
  answerLate(old)
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  expect([...shown]).toEqual(['BAC'])
})

test('a change that has succeeded stays without a gap', async () => {
  const { program, remove } = await open()
  const names: unknown[] = []
  watch(program.data, (data) => names.push(data?.trainingDays[0]?.name), { flush: 'sync' })
  // Keeps the read after the write unanswered. The mutation has to finish without it, because the
  // result of a removal is known in advance.
  const isRead = hold('GET programs/p')
  await remove.mutateAsync({ programId, dayId: 'A' })
  // A synchronous watcher would see day A return even briefly, between the end of the expected
  // change and its entry into the cache.
  expect(new Set(names)).toEqual(new Set(['B']))
  isRead(read('programs/p'))
})

test('what only the service knows is there when the write is done', async () => {
  const { program, comment } = await open()
  const answer = hold('GET programs/p')
  const written = comment.mutateAsync({ programId, entryId: 'A-press', data: { text: 'Медленно' } })
  stored.comments = [{ id: 'new', exerciseEntryId: 'A-press', text: 'Медленно' }]
  // The write has been answered and the read after it is running. The mutation must still be
  // pending, since the stored comment with its id comes with that read.
  await vi.waitFor(() => expect(program.isFetching.value).toBe(true))
  expect(comment.isPending.value).toBe(true)
  answer(read('programs/p'))
  await written
  expect(program.data.value?.trainerComments).toEqual(stored.comments)
})

test('what a launch tells of a program is no whole program', async () => {
  const answer = hold('GET programs/p')
  const { result } = await openScreen(() => ({
    program: useAssignedProgram('p'),
    known: useKnownProgram('p'),
    launch: useWorkoutLaunch(),
  }))
  const { program, known, launch } = result
  await vi.waitFor(() => expect(launch.data.value).toBeDefined())
  // The launch list arrives first and is enough for the days. The full query must stay undefined
  // until its own answer, because the launch data lacks fields such as the comments and the
  // client.
  expect(known.data.value).toMatchObject({ trainingDays: stored.days })
  expect(program.data.value).toBeUndefined()
  answer(read('programs/p'))
  await vi.waitFor(() => expect(program.data.value?.clientId).toBe('anna'))
})
