import { useQueryClient, type QueryKey } from '@tanstack/vue-query'

import { formatLocalDate, type LocalDate } from '@/core/dates'
import { createForeseenChanges } from '@/core/foreseenChanges'
import { getIdentitySignal } from '@/core/identityChange'
import { isSame } from '@/core/isSame'
import { SENDINGS, sendSurely } from '@/core/lostAnswers'
import type { Path } from '@/core/path'
import {
  changeAnswer,
  invalidate,
  useWrite,
  waitForScreens,
  type WriteFailure,
} from '@/core/queryHooks'
import { wait } from '@/core/timeout'
import type { DayType } from '@/domain/dayType'
import type { FoodItem } from '@/domain/food'
import {
  replaceFoodInDay,
  rescaleEntryInDay,
  setTotalOfDay,
  setTypeOfDay,
  type DayTotal,
  type DiaryDay,
  type DiaryEntry,
} from '@/domain/foodDiary'
import { toast } from '@/ui/toast'

import { foodDiaryApi } from './foodDiaryApi'
import { addEntryOnce, showEntry, type FoodToAdd } from './newEntry'
import { useDiaryScope, type DiaryScope } from './scope'

type DayChange = (day: DiaryDay) => DiaryDay

/**
 * Changes that the service's answers may still lack, each with its diary: a trainer may open the next
 * client's meanwhile.
 */
const foreseen = createForeseenChanges<{ diary: Path; change: DayChange }>()

export const foreseeDay = ({ paths }: DiaryScope, day: DiaryDay): DiaryDay =>
  foreseen
    .list()
    .filter(({ diary }) => diary === paths.diary)
    .reduce((changed, { change }) => change(changed), day)

/** What people enter themselves. The service calculates the nutrients, and rounds them differently. */
const listEntered = ({ dayTotal, entries }: DiaryDay) => [
  dayTotal && [dayTotal.calories, dayTotal.protein, dayTotal.fat, dayTotal.carbs],
  entries.map(({ id, mealType, amountGrams }) => [id, mealType, amountGrams]),
]

const isMade = (change: DayChange, day: DiaryDay): boolean =>
  isSame(listEntered(change(day)), listEntered(day))

type DiaryApi = ReturnType<typeof foodDiaryApi>

/** How to find out, after a lost answer, whether the write was done. */
type Outcome<Variables> =
  /** It was if the day contains the change, which is shown while the write is running. */
  | { foresee: (variables: Variables) => DayChange }
  | {
      foresee?: (variables: Variables) => DayChange | undefined
      wasDone: (api: DiaryApi, variables: Variables) => Promise<boolean>
    }
  | { ifLost: 'looksItself' | 'sendAgain' }

/** Milliseconds until the service's answers contain what was written. */
const COUNTING_DELAY = 600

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

  /** Reads at once and again later: the first answers may be from before the write. */
  function readTwice(scope: DiaryScope) {
    const identity = getIdentitySignal()
    const first = readAgain(scope)
    async function readLater(): Promise<void> {
      await first // invalidating earlier would restart a slow request
      await wait(COUNTING_DELAY, identity)
      await readAgain(scope)
    }
    return { first, second: readLater().catch(() => undefined) }
  }

  /** Shows the change while it is being sent, and then until the second reading has come. */
  function show(scope: DiaryScope, change: DayChange, sending?: Promise<unknown>): void {
    const showing = foreseen.showWhile({ diary: scope.paths.diary, change }, async () => {
      await sending
      keep(scope, change)
      await readTwice(scope).second
    })
    showing.catch(() => undefined) // the write itself reports its failure
  }

  const listDays = ({ keys }: DiaryScope): DiaryDay[] =>
    queryClient
      .getQueriesData<DiaryDay>({ queryKey: keys.days })
      .flatMap(([, day]) => (day ? [day] : []))

  function send(
    scope: DiaryScope,
    variables: Variables,
    change: DayChange | undefined,
  ): Promise<DayChange | void> {
    const api = foodDiaryApi(scope)
    const sending = () => write(api, variables, scope)
    if ('ifLost' in outcome) return SENDINGS[outcome.ifLost](sending)
    if ('wasDone' in outcome) {
      return sendSurely(sending, () => outcome.wasDone(api, variables))
    }
    // Found before sending: when the connection is back, the day is read again by itself.
    const day = change && listDays(scope).find((known) => !isMade(change, known))
    return sendSurely(
      sending,
      async () => !day || !change || isMade(change, await api.getDiaryDay(day.date)),
    )
  }

  async function writeTo(scope: DiaryScope, variables: Variables): Promise<void> {
    const change = 'foresee' in outcome ? outcome.foresee?.(variables) : undefined
    const sending = send(scope, variables, change)
    if (change) show(scope, change, sending)
    const made = await sending
    if (made) show(scope, made)
    else if (!change) await readTwice(scope).first
  }

  return useWrite({
    async write(variables: Variables) {
      const scope = currentScope.value
      try {
        await writeTo(scope, variables)
      } catch (error) {
        readTwice(scope) // the write may have been done although its answer was lost
        throw error
      }
      whenDone?.(variables, scope)
    },
    ifLost: 'looksItself',
    failure,
  })
}

const describeAdded = ({ food, amount }: FoodToAdd): string =>
  `Добавлено: ${food.name} · +${Math.round((food.calories * amount) / 100)} ккал`

/** `describe` gives the text of the toast. */
export function useAddDiaryEntry(describe = describeAdded) {
  const queryClient = useQueryClient()

  const listKnown = (scope: DiaryScope, date: LocalDate): DiaryEntry[] =>
    queryClient
      .getQueriesData<DiaryDay>({ queryKey: [...scope.keys.days, date] })
      .flatMap(([, day]) => (day ? foreseeDay(scope, day).entries : []))

  return useDiaryWrite<FoodToAdd>({
    ifLost: 'looksItself',
    async write(_api, added, scope) {
      const addition = { ...added, scope, known: listKnown(scope, added.date) }
      return showEntry(await addEntryOnce(addition), addition)
    },
    whenDone: (added) => void toast.success(describe(added)),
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
export function useSetDayType() {
  let latest: DayType | null = null
  return useDiaryWrite<{ date: LocalDate; dayType: DayType | null }>({
    write: (api, { date, dayType }) => api.setDayType(date, dayType),
    foresee({ date, dayType }) {
      latest = dayType
      if (!dayType) return undefined
      return (day) => (day.date === date && latest === dayType ? setTypeOfDay(day, dayType) : day)
    },
    async wasDone(api, { date, dayType }) {
      const day = await api.getDiaryDay(date)
      const chosen = day.dayTypeSource === 'manual' ? day.dayType : null
      return chosen === dayType
    },
    failure: 'Не удалось изменить тип дня',
  })
}

export const useSetLogMode = () =>
  useDiaryWrite<DiaryDay['logMode']>({
    async write(api, logMode) {
      await api.setLogMode(logMode)
      return (day) => ({ ...day, logMode })
    },
    wasDone: async (api, logMode) =>
      (await api.getDiaryDay(formatLocalDate(new Date()))).logMode === logMode,
    whenDone: () => toast.success('Режим дневника обновлён'),
    failure: 'Не удалось изменить режим дневника',
  })

/** The corrected food may be shown in all diaries and searches, so all of them are stale. */
export const useRelinkDiaryEntryFood = () =>
  useDiaryWrite<{ entryId: string; food: FoodItem }>({
    async write(api, { entryId, food }) {
      await api.setDiaryEntryFood(entryId, food.id)
      return (day) => replaceFoodInDay(day, entryId, food)
    },
    // The entry may have had this food before, with the values from before the correction.
    ifLost: 'sendAgain',
    stale: [['food'], ['food-diary']],
  })
