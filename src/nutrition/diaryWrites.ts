import { useMutation, useQueryClient, type QueryKey } from '@tanstack/vue-query'

import type { LocalDate } from '@/core/dates'
import { createForeseenChanges } from '@/core/foreseenChanges'
import { isSame } from '@/core/isSame'
import { sendSurely } from '@/core/lostAnswers'
import type { Path } from '@/core/path'
import { changeAnswer, invalidate, waitForScreens, type WriteFailure } from '@/core/queryHooks'
import type { DayType } from '@/domain/dayType'
import {
  addEntryToDay,
  removeEntryFromDay,
  rescaleEntryInDay,
  setTotalOfDay,
  setTypeOfDay,
  type DayTotal,
  type DiaryDay,
  type DiaryEntry,
} from '@/domain/foodDiary'
import { toast } from '@/ui/toast'

import { foodDiaryApi } from './foodDiaryApi'
import { addEntryOnce, type FoodToAdd } from './newEntry'
import { useDiaryScope, type DiaryScope } from './scope'

type DayChange = (day: DiaryDay) => DiaryDay

/** A trainer who has gone on to the next client finds there nothing of the one before. */
const foreseen = createForeseenChanges<{ diary: Path; change: DayChange }>()

export const foreseeDay = ({ paths }: DiaryScope, day: DiaryDay): DiaryDay =>
  foreseen
    .list()
    .filter(({ diary }) => diary === paths.diary)
    .reduce((changed, { change }) => change(changed), day)

/** Totals may have been rounded otherwise. */
const isMade = (change: DayChange, day: DiaryDay): boolean =>
  isSame({ ...change(day), totals: day.totals }, day)

type DiaryApi = ReturnType<typeof foodDiaryApi>

interface DiaryWrite<Variables> {
  /** Gives what it has done to a day, where it finds that out by itself. */
  write: (api: DiaryApi, variables: Variables, scope: DiaryScope) => Promise<DayChange | void>
  /** What it does to a day, to be shown at once and taken back when it fails. */
  foresee?: (variables: Variables) => DayChange | undefined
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
    const send = () => write(foodDiaryApi(scope), variables, scope)
    const change = foresee?.(variables)
    if (change) {
      await foreseen.showWhile({ diary: scope.paths.diary, change }, async () => {
        await sendSurely(
          send,
          () => readChanged(scope, change),
          (day) => isMade(change, day),
        )
        keep(scope, change)
      })
      return void readAgain(scope)
    }
    const made = await send()
    if (made) keep(scope, made)
    const reading = readAgain(scope)
    if (!made) await reading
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

/** When the service has counted a new entry everywhere. */
const COUNTING_DELAY = 600

const describeAdded = ({ food, amount }: FoodToAdd): string =>
  `Добавлено: ${food.name} · +${Math.round((food.calories * amount) / 100)} ккал`

/** With what is said about food that was added. */
export function useAddDiaryEntry(describe = describeAdded) {
  const queryClient = useQueryClient()

  const listKnown = ({ keys }: DiaryScope, date: LocalDate): DiaryEntry[] =>
    queryClient
      .getQueriesData<DiaryDay>({ queryKey: [...keys.days, date] })
      .flatMap(([, day]) => day?.entries ?? [])

  return useDiaryWrite<FoodToAdd>({
    async write(_api, added, scope) {
      const known = listKnown(scope, added.date)
      const entry = await addEntryOnce({ ...added, scope, known })
      return (day) =>
        day.date === added.date ? addEntryToDay(removeEntryFromDay(day, entry.id), entry) : day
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
