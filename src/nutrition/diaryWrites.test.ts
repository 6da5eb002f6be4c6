import { beforeEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'

import { formatLocalDate } from '@/core/dates'
import { setErrorToaster } from '@/core/errorToast'
import type { FoodItem } from '@/domain/food'
import type { DiaryDayAnswer, DiaryEntryAnswer } from '@/domain/foodDiary'
import { oatsEaten } from '@/domain/foodDiary.fixture'
import { sumMacros } from '@/domain/nutrition'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useDiaryDay } from './diaryQueries'
import { useAddDiaryEntry, useSetDayType, useUpdateDiaryEntryAmount } from './diaryWrites'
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

let entries: DiaryEntryAnswer[]
let errors: string[]
let requests: string[]
/** Delays the answers to requests for days. */
let pause: Promise<void> | undefined
/** How the next write requests end. */
let fates: ((work: () => void) => unknown)[]

const loseAnswer = (work: () => void): never => {
  work()
  throw new TypeError('Failed to fetch')
}
const loseBoth = (work: () => void): never => {
  pause = Promise.reject(new TypeError('Failed to fetch'))
  pause.catch(() => undefined) // the request for the day rejects with the same error
  return loseAnswer(work)
}
const refuse = () => new Response(null, { status: 500 })

const readDay = (): DiaryDayAnswer => ({
  date,
  totals: sumMacros(entries.map(({ macros }) => macros)),
  entries,
})

async function answer(request: Request): Promise<unknown> {
  if (request.method === 'GET') {
    await pause
    return readDay()
  }
  const { amount, consumedAt } = await request.json()
  const id = request.url.split('/').at(-2) ?? ''
  const work = () => {
    entries =
      request.method === 'POST'
        ? [...entries, { ...oatsEaten(`new-${entries.length}`, amount), consumedAt }]
        : entries.map((entry) =>
            entry.id === id ? { ...oatsEaten(id, amount), consumedAt: entry.consumedAt } : entry,
          )
  }
  const fate = fates.shift()
  if (fate) return fate(work)
  work()
  return new Response(null, { status: 204 })
}

beforeEach(async () => {
  entries = [oatsEaten('morning', 100), oatsEaten('evening', 200)]
  errors = []
  fates = []
  pause = undefined
  setErrorToaster((text) => errors.push(text))
  requests = await startFakeService(answer)
})

async function open() {
  const { result } = await openScreen(() => {
    provideDiaryScope(clientScope)
    return {
      day: useDiaryDay(date),
      add: useAddDiaryEntry(),
      update: useUpdateDiaryEntryAmount(),
    }
  })
  const amounts = () => result.day.data.value?.entries.map(({ amountGrams }) => amountGrams)
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200]))
  return { ...result, amounts }
}

test('what the service refuses undoes nothing else', async () => {
  const { day, update, amounts } = await open()
  let answerLate: (answer: Response) => void = () => undefined
  fates = [() => new Promise((resolve) => (answerLate = resolve))]
  const refused = update.mutateAsync({ entryId: 'morning', amount: 150 })
  await vi.waitFor(() => expect(amounts()).toEqual([150, 200]))
  await update.mutateAsync({ entryId: 'evening', amount: 300 })
  expect(amounts()).toEqual([150, 300])
  expect(day.data.value?.totals.calories).toBe(1575)
  answerLate(refuse())
  await expect(refused).rejects.toThrow()
  expect(amounts()).toEqual([100, 300])
  expect(errors).toEqual(['Ошибка сервера'])
})

test('food whose answer was lost is in the diary once', async () => {
  const { add, amounts } = await open()
  const portion = { food: oats, mealType: 1, date } as const

  fates = [loseAnswer]
  await add.mutateAsync({ ...portion, amount: 60 })
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200, 60]))

  let workOn = (): void => undefined
  fates = [(work) => loseAnswer(() => void (workOn = work))]
  await expect(add.mutateAsync({ ...portion, amount: 70 })).rejects.toThrow()
  expect(errors).toEqual(['Не удалось подключиться к серверу. Проверьте соединение и повторите.'])
  workOn() // the service adds the first food only now
  await add.mutateAsync({ ...portion, amount: 80 })
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200, 60, 80]))
  expect(requests.filter((request) => request.startsWith('POST'))).toHaveLength(2)
})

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

  fates = [() => loseAnswer(() => undefined)]
  await expect(update.mutateAsync({ entryId: 'evening', amount: 300 })).rejects.toThrow()
  expect(amounts()).toEqual([150, 200])
})

test('food is in its day before that has been read again', async () => {
  const { day, add, amounts } = await open()
  let goOn: () => void = () => undefined
  pause = new Promise((resolve) => (goOn = resolve))
  const portion = { food: oats, mealType: 1, date } as const
  await add.mutateAsync({ ...portion, amount: 60 })
  expect(amounts()?.toSorted()).toEqual([100, 200, 60])
  expect(day.data.value?.totals.calories).toBe(1260)

  fates = [() => loseAnswer(() => undefined)]
  const again = add.mutateAsync({ ...portion, amount: 60 })
  goOn()
  await expect(again).rejects.toThrow() // the equal first portion isn't mistaken for this one
  await vi.waitFor(() => expect(amounts()).toEqual([100, 200, 60]))
  expect(day.data.value?.entries.some(({ isForeseen }) => isForeseen)).toBe(false)
})
