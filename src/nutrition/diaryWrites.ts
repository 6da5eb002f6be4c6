import { useQueryClient, type QueryKey } from '@tanstack/vue-query'

import { formatLocalDate, type LocalDate } from '@/core/dates'
import { createForeseenChanges } from '@/core/foreseenChanges'
import { isSame } from '@/core/isSame'
import { sendSurely } from '@/core/lostAnswers'
import type { Path } from '@/core/path'
import {
  changeAnswer,
  invalidate,
  useWrite,
  waitForScreens,
  type WriteFailure,
} from '@/core/queryHooks'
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

/**
 * Expected changes of running writes, each with its diary: a trainer may open the next client's meanwhile.
 */
const foreseen = createForeseenChanges<{ diary: Path; change: DayChange }>()

export const foreseeDay = ({ paths }: DiaryScope, day: DiaryDay): DiaryDay =>
  foreseen
    .list()
    .filter(({ diary }) => diary === paths.diary)
    .reduce((changed, { change }) => change(changed), day)

/**
 * Whether the day contains the change already. Totals aren't compared: the service rounds them differently.
 */
const isMade = (change: DayChange, day: DiaryDay): boolean =>
  isSame({ ...change(day), totals: day.totals }, day)

type DiaryApi = ReturnType<typeof foodDiaryApi>

/** How to find out, after a lost answer, whether the write was done. */
type Outcome<Variables> =
  /** It was if the day contains the change, which is shown while the write is running. */
  | { foresee: (variables: Variables) => DayChange }
  | {
      foresee?: (variables: Variables) => DayChange | undefined
      wasDone: (api: DiaryApi, variables: Variables, days: DiaryDay[]) => Promise<boolean>
    }
  | { ifLost: 'looksItself' }

interface DiaryWrite<Variables> {
  /** May resolve to the change of the cached day; else the mutation waits for the day to be read again. */
  write: (api: DiaryApi, variables: Variables, scope: DiaryScope) => Promise<DayChange | void>
  /** Queries to read again; by default those of the diary's scope. */
  stale?: readonly QueryKey[]
  whenDone?: (variables: Variables, scope: DiaryScope) => void
  failure?: WriteFailure
}

/**
 * Writes to the diary that is open at the start, even if another one is opened meanwhile. Without a known
 * result, the mutation stays pending until the visible day has been read again.
 */
export function useDiaryWrite<Variables>({
  write,
  stale,
  whenDone,
  failure,
  ...outcome
}: DiaryWrite<Variables> & Outcome<Variables>) {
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

  const listDays = ({ keys }: DiaryScope): DiaryDay[] =>
    queryClient
      .getQueriesData<DiaryDay>({ queryKey: keys.days })
      .flatMap(([, day]) => (day ? [day] : []))

  /** Reads the day that lacks the change, to find out whether a write with a lost answer was done. */
  async function isStored(scope: DiaryScope, change: DayChange): Promise<boolean> {
    const day = listDays(scope).find((known) => !isMade(change, known))
    return day !== undefined && isMade(change, await foodDiaryApi(scope).getDiaryDay(day.date))
  }

  async function writeTo(scope: DiaryScope, variables: Variables): Promise<void> {
    const api = foodDiaryApi(scope)
    const change = 'foresee' in outcome ? outcome.foresee?.(variables) : undefined
    function send(): Promise<DayChange | void> {
      const sending = () => write(api, variables, scope)
      if ('wasDone' in outcome) {
        return sendSurely(sending, () => outcome.wasDone(api, variables, listDays(scope)))
      }
      return change ? sendSurely(sending, () => isStored(scope, change)) : sending()
    }
    if (change) {
      await foreseen.showWhile({ diary: scope.paths.diary, change }, async () => {
        await send()
        keep(scope, change)
      })
      return void readAgain(scope)
    }
    const made = await send()
    if (made) keep(scope, made)
    const reading = readAgain(scope)
    if (!made) await reading
  }

  return useWrite({
    async write(variables: Variables) {
      const scope = currentScope.value
      try {
        await writeTo(scope, variables)
      } catch (error) {
        void readAgain(scope) // the write may have been done although its answer was lost
        throw error
      }
      whenDone?.(variables, scope)
    },
    ifLost: 'looksItself',
    failure,
  })
}

/** Milliseconds until the service has updated summaries and lists after a new entry. */
const COUNTING_DELAY = 600

const describeAdded = ({ food, amount }: FoodToAdd): string =>
  `Добавлено: ${food.name} · +${Math.round((food.calories * amount) / 100)} ккал`

/** `describe` gives the text of the toast. */
export function useAddDiaryEntry(describe = describeAdded) {
  const queryClient = useQueryClient()

  const listKnown = ({ keys }: DiaryScope, date: LocalDate): DiaryEntry[] =>
    queryClient
      .getQueriesData<DiaryDay>({ queryKey: [...keys.days, date] })
      .flatMap(([, day]) => day?.entries ?? [])

  return useDiaryWrite<FoodToAdd>({
    ifLost: 'looksItself',
    async write(_api, added, scope) {
      const known = listKnown(scope, added.date)
      const entry = await addEntryOnce({ ...added, scope, known })
      return (day) =>
        day.date === added.date ? addEntryToDay(removeEntryFromDay(day, entry.id), entry) : day
    },
    whenDone(added, { stale, keys }) {
      toast.success(describe(added))
      setTimeout(async () => {
        await waitForScreens(queryClient, [keys.days]) // invalidating earlier would restart a slow request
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

/** A null `total` removes the day's total. */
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

/** A null `dayType` returns to the type that follows from workouts and schedule. */
export const useSetDayType = () =>
  useDiaryWrite<{ date: LocalDate; dayType: DayType | null }>({
    write: (api, { date, dayType }) => api.setDayType(date, dayType),
    foresee: ({ date, dayType }) =>
      dayType ? (day) => (day.date === date ? setTypeOfDay(day, dayType) : day) : undefined,
    async wasDone(api, { date, dayType }) {
      const day = await api.getDiaryDay(date)
      const chosen = day.dayTypeSource === 'manual' ? day.dayType : null
      return chosen === dayType
    },
    failure: 'Не удалось изменить тип дня',
  })

export const useSetLogMode = () =>
  useDiaryWrite<DiaryDay['logMode']>({
    write: (api, logMode) => api.setLogMode(logMode),
    wasDone: async (api, logMode) =>
      (await api.getDiaryDay(formatLocalDate(new Date()))).logMode === logMode,
    whenDone: () => toast.success('Режим дневника обновлён'),
    failure: 'Не удалось изменить режим дневника',
  })

/** The corrected food may be shown in all diaries and searches, so all of them are stale. */
export const useRelinkDiaryEntryFood = () =>
  useDiaryWrite<{ entryId: string; foodId: string }>({
    write: (api, { entryId, foodId }) => api.setDiaryEntryFood(entryId, foodId),
    async wasDone(api, { entryId, foodId }, days) {
      const isIt = (entry: DiaryEntry): boolean => entry.id === entryId
      const date = days.find(({ entries }) => entries.some(isIt))?.date
      if (!date) throw new Error('The day of the entry is not known')
      return (await api.getDiaryDay(date)).entries.find(isIt)?.foodId === foodId
    },
    stale: [['food'], ['food-diary']],
  })
