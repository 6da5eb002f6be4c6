/*
 * Checks what the diary shows and sends when writes are refused, lost or slow to appear. A fake
 * service keeps one day in the variables below: reading waits for `pause`, and a write takes the
 * next function from `fates`, or simply succeeds if there is none. The tests steer it through
 * these variables after `open` has loaded the day, then compare the amounts on screen with what
 * the service holds. `beforeEach` resets this state, which the tests would otherwise pass on to
 * each other.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { shallowRef, watch } from 'vue'

import { formatLocalDate } from '@/core/dates'
import { setErrorToaster } from '@/core/errorToast'
import type { FoodItem } from '@/domain/food'
import type { DiaryDayAnswer, DiaryEntryAnswer } from '@/domain/foodDiary'
import { oatsEaten } from '@/domain/foodDiary.fixture'
import { sumMacros } from '@/domain/nutrition'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useDeleteDiaryEntry } from './day/entryWrites'
import { useDiaryDay } from './diaryQueries'
import {
  useAddDiaryEntry,
  useRelinkDiaryEntryFood,
  useSetDayType,
  useUpdateDiaryEntryAmount,
} from './diaryWrites'
import { beginEntry } from './newEntry'
import { clientScope, provideDiaryScope, trainerScope } from './scope'

const date = formatLocalDate(new Date())

const oats: FoodItem = {
  id: 'oats',
  name: 'Овсяные хлопья',
  brand: null,
  barcode: null,
  calories: 350,
  protein: 12,
  fat: 6,
  carbs: 62,
  fiber: null,
  energyBasis: 'declared',
  declaredCalories: null,
  correctedOnUtc: null,
  servingAmount: 60,
  sourceLayer: 'firstParty',
  confidence: 'verified',
  quantityUnit: 'g',
  attribution: null,
}

/**
 * Replaced by a new array on each write and never changed in place, because `former` keeps the
 * previous array.
 */
let entries: DiaryEntryAnswer[]
let errors: string[]
let requests: string[]
/** Delays the answers to requests for days. */
let pause: Promise<void> | undefined
/** Milliseconds for which the service still answers with the day from before a write. */
let lag: number
/**
 * The day as it was before the latest write, served until the given time of `performance.now()`.
 */
let former: { entries: DiaryEntryAnswer[]; until: number }
/** How the next write requests end. */
let fates: ((work: () => Promise<void>) => unknown)[]

/**
 * The service does the work, but the caller sees the error `fetch` throws when the connection
 * fails, so it can't tell whether the write took place.
 */
async function loseAnswer(work: () => Promise<void>): Promise<never> {
  await work()
  throw new TypeError('Failed to fetch')
}
/**
 * The same error for the caller, while the service has done nothing.
 */
const loseRequest = () => loseAnswer(() => Promise.resolve())
/**
 * Also makes the following readings of the day fail, so looking there can't settle the question. A
 * test must clear `pause` before the day can be read again.
 */
const loseBoth = (work: () => Promise<void>): Promise<never> => {
  pause = Promise.reject(new TypeError('Failed to fetch'))
  pause.catch(() => undefined) // the request for the day rejects with the same error
  return loseAnswer(work)
}
const refuse = () => new Response(null, { status: 500 })

function readDay(): DiaryDayAnswer {
  const answered = performance.now() < former.until ? former.entries : entries
  const totals = sumMacros(answered.map(({ macros }) => macros))
  return { date, totals, entries: answered }
}

/** What the service does with a write to the day. */
async function execute(request: Request): Promise<void> {
  // The address of a change holds the id, as in `/entries/morning/amount`. An address without one
  // is a new entry, called `new-2` when there are two already.
  const id = request.url.split('/entries/')[1]?.split('/')[0] ?? `new-${entries.length}`
  const others = entries.filter((entry) => entry.id !== id)
  const known = entries.find((entry) => entry.id === id)
  // Must come before `entries` is replaced, or the old day would be lost.
  former = { entries, until: performance.now() + lag }
  if (request.method === 'DELETE') return void (entries = others)
  // A change may carry only the amount or only the food; a missing amount or time is taken from
  // the known entry.
  const { amount, catalogItemId = 'oats', consumedAt = known?.consumedAt } = await request.json()
  const written = { ...oatsEaten(id, amount ?? known?.amount), catalogItemId, consumedAt }
  // A changed entry keeps its place, so tests can compare amounts in order.
  entries = known
    ? entries.map((entry) => (entry === known ? written : entry))
    : [...others, written]
}

async function answer(request: Request): Promise<unknown> {
  if (request.method === 'GET') {
    // The day is read after the wait, so a delayed answer includes writes made in the meantime.
    await pause
    return readDay()
  }
  // Readings take nothing from the queue, so a test needn't count them. A fate gets the work as a
  // function and may run it, postpone it or leave it out.
  const fate = fates.shift()
  const work = () => execute(request)
  if (fate) return fate(work)
  await work()
  return new Response(null, { status: 204 })
}

beforeEach(async () => {
  entries = [oatsEaten('morning', 100), oatsEaten('evening', 200)]
  errors = []
  fates = []
  lag = 0
  former = { entries, until: 0 }
  pause = undefined
  setErrorToaster((text) => errors.push(text))
  // The fake service goes on adding to this list, so tests can count requests at any time.
  requests = await startFakeService(answer)
})

/**
 * The reading and the mutations share one screen and one query client. Waiting for the first two
 * amounts ensures that later writes meet a loaded day.
 */
async function open() {
  const { result, queryClient } = await openScreen(() => {
    provideDiaryScope(clientScope)
    return {
      day: useDiaryDay(date),
      add: useAddDiaryEntry(),
      update: useUpdateDiaryEntryAmount(),
      remove: useDeleteDiaryEntry(),
      relink: useRelinkDiaryEntryFood(),
    }
  })
  const amounts = () => result.day.data.value?.entries.map(({ amountGrams }) => amountGrams)
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200]))
  return { ...result, amounts, queryClient }
}

test('what the service refuses undoes nothing else', async () => {
  const { day, update, amounts } = await open()
  let answerLate: (answer: Response) => void = () => undefined
  // Holds the first answer back until the test gives it, so a second write can finish in between.
  fates = [() => new Promise((resolve) => (answerLate = resolve))]
  const refused = update.mutateAsync({ entryId: 'morning', amount: 150 })
  await vi.waitFor(() => expect(amounts()).toEqual([150, 200]))
  await update.mutateAsync({ entryId: 'evening', amount: 300 })
  expect(amounts()).toEqual([150, 300])
  // The oats have 3.5 kcal per gram: (150 + 300) × 3.5 = 1575.
  expect(day.data.value?.totals.calories).toBe(1575)
  answerLate(refuse())
  await expect(refused).rejects.toThrow()
  // Only the refused change goes back, to 100; the later 300 stays.
  expect(amounts()).toEqual([100, 300])
  expect(errors).toEqual(['Ошибка сервера'])
})

test('food whose answer was lost is in the diary once', async () => {
  const { add, amounts } = await open()
  const portion = { food: oats, mealType: 1, date } as const

  // The write succeeds for the user although its answer was lost, because the entry is found in
  // the day.
  fates = [loseAnswer]
  await add.mutateAsync({ ...portion, amount: 60 })
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200, 60]))

  let workOn = () => Promise.resolve()
  fates = [
    (work) => {
      // Keeps the work for later, like a request that reaches the service after the caller has
      // given up.
      workOn = work
      return loseRequest()
    },
  ]
  await expect(add.mutateAsync({ ...portion, amount: 70 })).rejects.toThrow()
  expect(errors).toEqual(['Не удалось подключиться к серверу. Проверьте соединение и повторите.'])
  await workOn() // the service adds the first food only now
  // The late 70 g entry is now in the diary, so this attempt corrects it to 80 instead of adding
  // another. Hence two POST requests for three calls.
  await add.mutateAsync({ ...portion, amount: 80 })
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200, 60, 80]))
  expect(requests.filter((request) => request.startsWith('POST'))).toHaveLength(2)
})

// The service did add 120 g, but the form can't learn it. Sending 50 from the same form turns the
// 120 into 50; after `beginEntry` it's a new portion and both remain.
test.each([
  ['is corrected by the form that sent it', () => undefined, [50, 100, 200]],
  ['is left alone by the next form', beginEntry, [50, 100, 120, 200]],
])('food of which nobody knows whether it was added %s', async (_, goOn, expected) => {
  const { add, amounts } = await open()
  const portion = { food: oats, mealType: 1, date } as const
  fates = [loseBoth]
  await expect(add.mutateAsync({ ...portion, amount: 120 })).rejects.toThrow()
  pause = undefined
  goOn()
  await add.mutateAsync({ ...portion, amount: 50 })
  // Needs a numeric comparison, since the default order is that of strings and would put 100
  // before 50.
  const sort = (list: number[] = []) => list.toSorted((one, other) => one - other)
  await vi.waitFor(() => expect(sort(amounts())).toEqual(expected), 10_000)
  expect(sort(entries.map(({ amount }) => amount))).toEqual(expected)
})

test('what is on its way to one diary is not seen in another', async () => {
  const scope = shallowRef(trainerScope('anna', 'zone'))
  const { result } = await openScreen(() => {
    provideDiaryScope(scope)
    return { day: useDiaryDay(date), setType: useSetDayType() }
  })
  const source = () => result.day.data.value?.dayTypeSource
  await vi.waitFor(() => expect(source()).toBe('default'))
  // This write never ends, so its foreseen day type is still pending when the screen changes to
  // the other diary.
  fates = [() => new Promise(() => undefined)]
  result.setType.mutate({ date, dayType: 'training' })
  await vi.waitFor(() => expect(source()).toBe('manual'))
  scope.value = trainerScope('boris', 'zone')
  await vi.waitFor(() => expect(source()).toBe('default'))
})

test('an amount whose answer was lost is saved if the service has it', async () => {
  const { update, amounts } = await open()
  fates = [loseAnswer]
  await update.mutateAsync({ entryId: 'morning', amount: 150 })
  expect(amounts()).toEqual([150, 200])
  expect(errors).toEqual([])

  // Here the service doesn't have the new amount, so the call must fail and the old 200 return.
  fates = [loseRequest]
  await expect(update.mutateAsync({ entryId: 'evening', amount: 300 })).rejects.toThrow()
  expect(amounts()).toEqual([150, 200])
})

test('food is in its day before that has been read again', async () => {
  const { day, add, amounts } = await open()
  let goOn: () => void = () => undefined
  // Holds back each reading of the day until `goOn`, so the third amount can only come from what
  // was foreseen.
  pause = new Promise((resolve) => (goOn = resolve))
  const portion = { food: oats, mealType: 1, date } as const
  await add.mutateAsync({ ...portion, amount: 60 })
  // Sorted as strings, so 60 comes last. The calories are 360 × 3.5 = 1260.
  expect(amounts()?.toSorted()).toEqual([100, 200, 60])
  expect(day.data.value?.totals.calories).toBe(1260)

  fates = [loseRequest]
  // An equal portion is in the day already, and finding it must not count as success for this lost
  // request.
  const again = add.mutateAsync({ ...portion, amount: 60 })
  goOn()
  await expect(again).rejects.toThrow() // the equal first portion isn't mistaken for this one
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200, 60]))
  expect(day.data.value?.entries.some(({ isForeseen }) => isForeseen)).toBe(false)
})

test('an amount is known to be saved also if the day was read again before the look-up', async () => {
  const { update, amounts, queryClient } = await open()
  fates = [
    async (work) => {
      // The cached day already holds 150 when the error arrives, so comparing only the days before
      // and after the look-up would show no change.
      await work()
      await queryClient.refetchQueries()
      throw new TypeError('Failed to fetch')
    },
  ]
  await update.mutateAsync({ entryId: 'morning', amount: 150 })
  expect(amounts()).toEqual([150, 200])
  expect(errors).toEqual([])
})

test('the values of a corrected card are sent again if the request was lost', async () => {
  const { day, relink } = await open()
  fates = [loseRequest]
  // The 230 kcal come from the food passed here; the fake service itself would answer with 350 for
  // these 100 g.
  await relink.mutateAsync({ entryId: 'morning', food: { ...oats, calories: 230 } })
  expect(day.data.value?.entries[0]?.calories).toBe(230)
  expect(requests.filter((request) => request.startsWith('PATCH'))).toHaveLength(2)
})

test('what was written stays in sight while the service still answers without it', async () => {
  const { day, add, remove, amounts } = await open()
  const seen: string[] = []
  // Runs on each change at once, so even a brief return of an old state is recorded. The starting
  // state isn't.
  const stop = watch(amounts, (shown = []) => seen.push(shown.toSorted().join(' ')), {
    flush: 'sync',
  })
  const countReadings = () => requests.filter((request) => request.startsWith('GET')).length
  // For 300 ms after each write, readings still return the day from before it.
  lag = 300
  await remove.mutateAsync('morning')
  await add.mutateAsync({ food: oats, mealType: 1, date, amount: 60 })
  // The added entry loses its foreseen mark once a reading contains it. Only then does it have an
  // id that the service knows, which the removal needs.
  const findAdded = () => day.data.value?.entries.find(({ amountGrams }) => amountGrams === 60)
  await vi.waitFor(() => expect(findAdded()?.isForeseen).toBeUndefined(), 3000)
  const before = countReadings()
  await remove.mutateAsync(findAdded()?.id ?? '')
  // Waits for at least two more readings, so that one outdated answer isn't taken for the end.
  await vi.waitFor(() => expect(countReadings()).toBeGreaterThan(before + 1), 3000)
  await vi.waitFor(() => expect(day.isFetching.value).toBe(false))
  stop()
  // Repeats in a row are dropped. The removed 100 must not come back, nor the 60 vanish before its
  // removal.
  expect(seen.filter((shown, index) => shown !== seen[index - 1])).toEqual(['200', '200 60', '200'])
})
