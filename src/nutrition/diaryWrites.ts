import { useMutation, useQueryClient, type QueryKey } from '@tanstack/vue-query'

import type { LocalDate } from '@/core/dates'
import { createForeseenChanges } from '@/core/foreseenChanges'
import { isSame } from '@/core/isSame'
import { createOnce, sendSurely } from '@/core/lostAnswers'
import { changeAnswer, invalidate, waitForScreens, type WriteFailure } from '@/core/queryHooks'
import type { DayType } from '@/domain/dayType'
import type { FoodItem } from '@/domain/food'
import {
  addEntryToDay,
  consumedAtForDate,
  MEAL_TYPE_WIRE_NAMES,
  rescaleEntryInDay,
  setTotalOfDay,
  setTypeOfDay,
  type DayTotal,
  type DiaryDay,
  type DiaryEntry,
  type MealType,
} from '@/domain/foodDiary'
import { scaleMacros } from '@/domain/nutrition'
import { toast } from '@/ui/toast'

import { foodDiaryApi } from './foodDiaryApi'
import { useDiaryScope, type DiaryScope } from './scope'

type DayChange = (day: DiaryDay) => DiaryDay

const foreseen = createForeseenChanges<DayChange>()

export const foreseeDay: DayChange = (day) =>
  foreseen.list().reduce((changed, change) => change(changed), day)

/** Totals may have been rounded otherwise. */
const isMade = (change: DayChange, day: DiaryDay): boolean =>
  isSame({ ...change(day), totals: day.totals }, day)

type DiaryApi = ReturnType<typeof foodDiaryApi>

interface DiaryWrite<Variables> {
  write: (api: DiaryApi, variables: Variables) => Promise<unknown>
  /** What it does to a day, to be shown at once and taken back when it fails. */
  foresee?: (variables: Variables) => DayChange | undefined
  /** It looks by itself for what was done when an answer is lost. */
  isCreation?: boolean
  /** For what reaches beyond the diary that it is written to. */
  stale?: readonly QueryKey[]
  whenDone?: (variables: Variables, scope: DiaryScope) => void
  failure?: WriteFailure
}

/**
 * A write to the diary that is open when it begins. Where only the service knows what has become of the
 * day, it lasts until the day on screen has been read again.
 */
export function useDiaryWrite<Variables>({
  write,
  foresee,
  isCreation,
  stale,
  whenDone,
  failure,
}: DiaryWrite<Variables>) {
  const queryClient = useQueryClient()
  const currentScope = useDiaryScope()

  function keep({ keys }: DiaryScope, change: DayChange): void {
    for (const [queryKey] of queryClient.getQueriesData({ queryKey: keys.days })) {
      changeAnswer(queryClient, queryKey, change)
    }
  }

  function readAgain(scope: DiaryScope): Promise<unknown> {
    invalidate(queryClient, stale ?? scope.stale)
    return waitForScreens(queryClient, [scope.keys.days])
  }

  /** As the service has the day that was to be changed. */
  async function readChanged(scope: DiaryScope, change: DayChange): Promise<DiaryDay | null> {
    const day = queryClient
      .getQueriesData<DiaryDay>({ queryKey: scope.keys.days })
      .map(([, day]) => day)
      .find((day) => day && !isMade(change, day))
    return day ? foodDiaryApi(scope).getDiaryDay(day.date) : null
  }

  async function writeTo(scope: DiaryScope, variables: Variables): Promise<void> {
    const send = () => write(foodDiaryApi(scope), variables)
    const change = foresee?.(variables)
    if (!change) {
      await send()
      return void (await readAgain(scope))
    }
    await foreseen.showWhile(change, async () => {
      await (isCreation
        ? send()
        : sendSurely(
            send,
            () => readChanged(scope, change),
            (day) => isMade(change, day),
          ))
      keep(scope, change)
    })
    void readAgain(scope)
  }

  return useMutation({
    async mutationFn(variables: Variables) {
      const scope = currentScope.value
      try {
        await writeTo(scope, variables)
      } catch (error) {
        void readAgain(scope) // the answer may have been lost, and not the work
        throw error
      }
      return scope
    },
    onSuccess: (scope, variables) => whenDone?.(variables, scope),
    meta: { failure },
  })
}

export interface FoodToAdd {
  food: FoodItem
  /** In the food's unit. */
  amount: number
  mealType: MealType
  /** The day of the diary. */
  date: LocalDate
  /** The time on that day, where somebody has chosen it. */
  consumedAt?: string
}

/** To tell a new entry from those that a day had before. */
interface DayBefore {
  entryIds: string[]
  /** Of the same food for the same meal, and not read again since. */
  foreseen: number
  consumedAt: string | undefined
}

type FoodOfMeal = Pick<DiaryEntry, 'foodId' | 'mealType'>

const isSameFood = (entry: FoodOfMeal, { food, mealType }: FoodToAdd): boolean =>
  entry.foodId === food.id && entry.mealType === MEAL_TYPE_WIRE_NAMES[mealType]

const foreseeEntry = ({ food, amount, mealType, date, consumedAt }: FoodToAdd): DiaryEntry => ({
  id: crypto.randomUUID(),
  isForeseen: true,
  foodId: food.id,
  foodName: food.name,
  foodBrand: food.brand,
  amountGrams: amount,
  amountUnit: food.quantityUnit,
  ...scaleMacros(food, amount / 100),
  sourceLayer: food.sourceLayer,
  mealType: MEAL_TYPE_WIRE_NAMES[mealType],
  consumedAt: consumedAt ?? consumedAtForDate(date),
  createdByTrainerId: null,
})

/** When the service has counted a new entry everywhere. */
const COUNTING_DELAY = 600

const describeAdded = ({ food, amount }: FoodToAdd): string =>
  `Добавлено: ${food.name} · +${Math.round((food.calories * amount) / 100)} ккал`

/** With what is said about food that was added. */
export function useAddDiaryEntry(describe = describeAdded) {
  const queryClient = useQueryClient()
  const scope = useDiaryScope()

  const add = createOnce<FoodToAdd & { api: DiaryApi }, DayBefore, true>({
    toKey: ({ food, mealType, date }) => `${date} ${mealType} ${food.id}`,
    remember(added) {
      const entries = queryClient
        .getQueriesData<DiaryDay>({ queryKey: [...scope.value.keys.days, added.date] })
        .flatMap(([, day]) => day?.entries ?? [])
      return {
        entryIds: entries.map(({ id }) => id),
        foreseen: entries.filter((entry) => entry.isForeseen && isSameFood(entry, added)).length,
        consumedAt: added.consumedAt,
      }
    },
    async send({ api, food, amount, mealType, date, consumedAt = consumedAtForDate(date) }) {
      await api.addDiaryEntry({
        foodId: food.id,
        amountGrams: amount,
        amountUnit: food.quantityUnit,
        mealTypeId: mealType,
        consumedAt,
      })
      return true
    },
    async find({ api, ...added }, { entryIds, foreseen, consumedAt }) {
      const { entries } = await api.getDiaryDay(added.date)
      const entry = entries.filter(
        (entry) =>
          !entryIds.includes(entry.id) &&
          isSameFood(entry, added) &&
          (!consumedAt || Date.parse(entry.consumedAt) === Date.parse(consumedAt)),
      )[foreseen]
      if (!entry) return undefined
      // Somebody may have changed their mind since the first try.
      const { amount } = added
      if (entry.amountGrams !== amount) await api.setDiaryEntryAmount(entry.id, amount)
      return true
    },
  })

  return useDiaryWrite<FoodToAdd>({
    write: (api, added) => add({ api, ...added }),
    isCreation: true,
    foresee(added) {
      const entry = foreseeEntry(added)
      return (day) => (day.date === added.date ? addEntryToDay(day, entry) : day)
    },
    whenDone(added, { stale, keys }) {
      toast.success(describe(added))
      setTimeout(async () => {
        await waitForScreens(queryClient, [keys.days]) // a slow answer is not asked for anew
        invalidate(queryClient, stale)
      }, COUNTING_DELAY)
    },
  })
}

export const useUpdateDiaryEntryAmount = () =>
  useDiaryWrite<{ entryId: string; amount: number }>({
    write: (api, { entryId, amount }) => api.setDiaryEntryAmount(entryId, amount),
    foresee:
      ({ entryId, amount }) =>
      (day) =>
        rescaleEntryInDay(day, entryId, amount),
    whenDone: () => void toast.success('Количество и КБЖУ обновлены'),
  })

/** Null takes the total away. */
export const useSetDayTotal = (failure: string) =>
  useDiaryWrite<{ date: LocalDate; total: DayTotal | null }>({
    write: (api, { date, total }) =>
      total ? api.setDayTotal(date, total) : api.clearDayTotal(date),
    foresee:
      ({ date, total }) =>
      (day) =>
        day.date === date ? setTotalOfDay(day, total) : day,
    failure,
  })

/** Null leaves it to the rules again. */
export const useSetDayType = () =>
  useDiaryWrite<{ date: LocalDate; dayType: DayType | null }>({
    write: (api, { date, dayType }) => api.setDayType(date, dayType),
    foresee: ({ date, dayType }) =>
      dayType ? (day) => (day.date === date ? setTypeOfDay(day, dayType) : day) : undefined,
    failure: 'Не удалось изменить тип дня',
  })

export const useSetLogMode = () =>
  useDiaryWrite<DiaryDay['logMode']>({
    write: (api, logMode) => api.setLogMode(logMode),
    whenDone: () => toast.success('Режим дневника обновлён'),
    failure: 'Не удалось изменить режим дневника',
  })

/** The food's card is a new one: what shows cards may show it, in whatever diary. */
export const useRelinkDiaryEntryFood = () =>
  useDiaryWrite<{ entryId: string; foodId: string }>({
    write: (api, { entryId, foodId }) => api.setDiaryEntryFood(entryId, foodId),
    stale: [['food'], ['food-diary']],
  })
