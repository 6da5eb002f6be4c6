import { useMutation, useQueryClient, type QueryKey } from '@tanstack/vue-query'

import type { LocalDate } from '@/core/dates'
import { createForeseenChanges } from '@/core/foreseenChanges'
import { createOnce } from '@/core/lostAnswers'
import { changeAnswer, invalidate } from '@/core/queryHooks'
import type { FoodItem } from '@/domain/food'
import {
  consumedAtForDate,
  MEAL_TYPE_WIRE_NAMES,
  rescaleEntryInDay,
  type DayTotal,
  type DiaryDay,
  type MealType,
} from '@/domain/foodDiary'
import { toast } from '@/ui/toast'

import { foodDiaryApi } from './foodDiaryApi'
import { useDiaryScope, type DiaryScope } from './scope'

type DayChange = (day: DiaryDay) => DiaryDay

const foreseen = createForeseenChanges<DayChange>()

export const foreseeDay: DayChange = (day) =>
  foreseen.list().reduce((changed, change) => change(changed), day)

type DiaryApi = ReturnType<typeof foodDiaryApi>

interface DiaryWrite<Variables> {
  write: (api: DiaryApi, variables: Variables) => Promise<unknown>
  /** What it does to a day, to be shown at once and taken back when it fails. */
  foresee?: (variables: Variables) => DayChange
  /** For what reaches beyond the diary that it is written to. */
  stale?: readonly QueryKey[]
  whenDone?: (variables: Variables, scope: DiaryScope) => void
}

/**
 * A write to the diary that is open when it begins. Where only the service knows what has become of the
 * day, it lasts until the day on screen has been read again.
 */
export function useDiaryWrite<Variables>({
  write,
  foresee,
  stale,
  whenDone,
}: DiaryWrite<Variables>) {
  const queryClient = useQueryClient()
  const currentScope = useDiaryScope()

  function keep({ keys }: DiaryScope, change: DayChange): void {
    for (const [queryKey] of queryClient.getQueriesData({ queryKey: keys.days })) {
      changeAnswer(queryClient, queryKey, change)
    }
  }

  const readAgain = (scope: DiaryScope): Promise<unknown> =>
    Promise.all(
      (stale ?? scope.stale).map((queryKey) => queryClient.invalidateQueries({ queryKey })),
    )

  async function writeTo(scope: DiaryScope, variables: Variables): Promise<void> {
    const send = () => write(foodDiaryApi(scope), variables)
    if (!foresee) {
      await send()
      return void (await readAgain(scope))
    }
    const change = foresee(variables)
    await foreseen.showWhile(change, async () => {
      await send()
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
  })
}

export interface FoodToAdd {
  food: FoodItem
  /** In the food's unit. */
  amount: number
  mealType: MealType
  /** The day of the diary. */
  date: LocalDate
}

/** When the service has counted a new entry everywhere. */
const COUNTING_DELAY = 600

export function useAddDiaryEntry() {
  const queryClient = useQueryClient()
  const scope = useDiaryScope()

  const add = createOnce<FoodToAdd & { api: DiaryApi }, string[], true>({
    toKey: ({ food, mealType, date }) => `${date} ${mealType} ${food.id}`,
    remember: ({ date }) =>
      queryClient
        .getQueriesData<DiaryDay>({ queryKey: [...scope.value.keys.days, date] })
        .flatMap(([, day]) => day?.entries.map(({ id }) => id) ?? []),
    async send({ api, food, amount, mealType, date }) {
      await api.addDiaryEntry({
        foodId: food.id,
        amountGrams: amount,
        amountUnit: food.quantityUnit,
        mealTypeId: mealType,
        consumedAt: consumedAtForDate(date),
      })
      return true
    },
    async find({ api, food, amount, mealType, date }, idsBefore) {
      const { entries } = await api.getDiaryDay(date)
      const entry = entries.find(
        (entry) =>
          !idsBefore.includes(entry.id) &&
          entry.foodId === food.id &&
          entry.mealType === MEAL_TYPE_WIRE_NAMES[mealType],
      )
      if (!entry) return undefined
      // Somebody may have changed their mind since the first try.
      if (entry.amountGrams !== amount) await api.setDiaryEntryAmount(entry.id, amount)
      return true
    },
  })

  return useDiaryWrite<FoodToAdd>({
    write: (api, added) => add({ api, ...added }),
    whenDone({ food, amount }, { stale }) {
      const calories = Math.round((food.calories * amount) / 100)
      toast.success(`Добавлено: ${food.name} · +${calories} ккал`)
      setTimeout(() => invalidate(queryClient, stale), COUNTING_DELAY)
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
export const useSetDayTotal = () =>
  useDiaryWrite<{ date: LocalDate; total: DayTotal | null }>({
    write: (api, { date, total }) =>
      total ? api.setDayTotal(date, total) : api.clearDayTotal(date),
  })

/** The food's card is a new one: what shows cards may show it, in whatever diary. */
export const useRelinkDiaryEntryFood = () =>
  useDiaryWrite<{ entryId: string; foodId: string }>({
    write: (api, { entryId, foodId }) => api.setDiaryEntryFood(entryId, foodId),
    stale: [['food'], ['food-diary']],
  })
