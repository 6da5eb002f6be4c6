/*
 * Registers the diary routes once for each way of reaching a diary: clients with their own,
 * trainers with a client's, and trainers with their own. An `Area` supplies the access checks and
 * the owner's date, while its flags decide which extra routes exist. Handlers that change
 * something resolve the diarist through `write`, then go through `keepDay` for whole days or
 * `changeEntry` for single entries. Days are stored as whole rows, so a change starts from the
 * existing row or an empty one from `diaryDay`.
 */
import { randomUUID } from 'node:crypto'

import * as z from 'zod'

import { DIARY_LIMITS } from '@/domain/figureLimits'
import type { DiaryEntryAnswer, MealName } from '@/domain/foodDiary'

import { figure } from '../api/figure'
import { createRoutes, found, problem, readBody, readQuery, type ApiContext } from '../api/http'
import { ownClient, reachableClient, sendingClient } from '../api/ownClient'
import { paging } from '../api/paging'
import { signedInClient } from '../api/people'
import { callerToday, clientToday } from '../api/request'
import { addDays } from '../dates'
import { tellOfFirstFood } from '../notifications/events'
import type { ClientRow } from '../people'
import { date } from '../progress/figures'
import { describeDay } from './days'
import {
  diaryDay,
  diaryDays,
  diarySettings,
  filledDaysOf,
  isFilled,
  rescale,
  snapshotOf,
  usesOf,
  type DayRow,
} from './diary'
import { eaterOf, trainingEater } from './eaters'
import { describeFood, findFood, type Eater, type FoodRow } from './foods'

/**
 * The last day allowed is included: with today at 2030-03-10, food can be planned up to
 * 2030-03-17.
 */
const DAYS_AHEAD = 7

/**
 * The order is part of the API: `mealTypeId` is the position counted from 1, so 1 is Breakfast and
 * 4 is Snack. Reordering would change the meaning of the ids that callers send.
 */
const MEALS: MealName[] = ['Breakfast', 'Lunch', 'Dinner', 'Snack']

const amount = figure(DIARY_LIMITS.amount)

const mealTypeId = z
  .int('Такого приёма пищи нет')
  .min(1, 'Такого приёма пищи нет')
  .max(MEALS.length, 'Такого приёма пищи нет')

const newEntry = z.strictObject({
  catalogItemId: z.string('Выберите продукт'),
  amount,
  amountUnit: z.enum(['g', 'ml']),
  mealTypeId,
  consumedAt: z.iso.datetime({ offset: true, message: 'Укажите время' }),
})

/**
 * Null means the person didn't enter the nutrient. `eatenOn` counts it as 0 in the sums, while the
 * stored total keeps the null.
 */
const nutrient = (name: string) => figure(DIARY_LIMITS.nutrient, name).nullable()

const dayTotal = z.strictObject({
  calories: figure(DIARY_LIMITS.calories, 'Калории'),
  protein: nutrient('Белки'),
  fat: nutrient('Жиры'),
  carbs: nutrient('Углеводы'),
})

/** The owner of a diary. */
interface Diarist extends Eater {
  /** The client who keeps the diary; undefined for a trainer's diary. */
  client?: ClientRow
}

/** One of the addresses for reading and changing diaries, with its access checks. */
interface Area {
  path: string
  read: (context: ApiContext) => Diarist
  /**
   * Kept apart from `read` because changing a diary can require a different check from viewing it.
   */
  write: (context: ApiContext) => Diarist
  /** The owner's date at an instant; by default now. */
  dayOf: (context: ApiContext, diarist: Diarist, instant?: Date) => string
  /**
   * Adds deleting entries, changing their meal and listing frequent foods. Entries made here carry
   * no trainer id, and a client's first food is announced.
   */
  isOwn: boolean
  /**
   * Adds the routes for choosing the day type and the log mode.
   */
  isTrainers: boolean
}

const diaristOf = (client: ClientRow): Diarist => ({ ...eaterOf(client), client })

const clientIdOf = (context: ApiContext): string => context.req.param('clientId') ?? ''

const callersDay: Area['dayOf'] = (context, _, instant) => callerToday(context, instant)

const areas: Area[] = [
  {
    path: '/my/food-diary',
    read: (context) => diaristOf(signedInClient(context)),
    write: (context) => diaristOf(sendingClient(context)),
    dayOf: callersDay,
    isOwn: true,
    isTrainers: false,
  },
  {
    path: '/food-diary/clients/:clientId',
    read: (context) => diaristOf(ownClient(context, clientIdOf(context))),
    write: (context) => diaristOf(reachableClient(context, clientIdOf(context))),
    // The trainer's own time zone may differ, so the date is worked out from the client's zone.
    dayOf: (context, { client }, instant) =>
      clientToday(context, { timeZoneId: client?.timeZoneId ?? null }, instant),
    isOwn: false,
    isTrainers: true,
  },
  {
    path: '/my-training/food-diary',
    read: trainingEater,
    write: trainingEater,
    dayOf: callersDay,
    isOwn: true,
    isTrainers: true,
  },
]

const readDate = (context: ApiContext): string => {
  const parsed = date.safeParse(context.req.param('date'))
  if (!parsed.success) throw problem(400, { detail: 'Дата — в виде ГГГГ-ММ-ДД' })
  return parsed.data
}

/**
 * Past dates pass without a lower limit. Both arguments must be ISO dates, since they are compared
 * as text.
 */
function refuseFarFuture(day: string, today: string): void {
  if (day <= addDays(today, DAYS_AHEAD)) return
  throw problem(400, { detail: 'Питание можно планировать не дальше чем на неделю' })
}

const findVisibleFood = (eater: Eater, foodId: string): FoodRow =>
  found(findFood(eater, foodId), 'Продукт')

/**
 * Replaces one entry with the list that `change` returns: one item edits it, an empty list deletes
 * it. The entry keeps its place and its day.
 */
function changeEntry(
  context: ApiContext,
  { ownerId }: Diarist,
  change: (entry: DiaryEntryAnswer) => DiaryEntryAnswer[],
): Response {
  const entryId = context.req.param('entryId')
  const isWanted = ({ id }: DiaryEntryAnswer): boolean => id === entryId
  // Entries have no table of their own, so the owner's days are searched. The owner check keeps an
  // entry id from another person's diary from matching.
  const day = diaryDays.find((day) => day.ownerId === ownerId && day.entries.some(isWanted))
  const { id, entries } = found(day, 'Запись')
  diaryDays.update(id, {
    entries: entries.flatMap((entry) => (isWanted(entry) ? change(entry) : [entry])),
  })
  return context.body(null, 204)
}

export const routes = createRoutes()

for (const { path, read, write, dayOf, isOwn, isTrainers } of areas) {
  function keepDay({ ownerId, client }: Diarist, day: DayRow, today: string): void {
    // Must be worked out before the row is stored, because afterwards the day itself would be
    // among the filled ones. Planned future days don't count as the first food.
    const isFirst = day.date <= today && filledDaysOf(ownerId, today).length === 0
    diaryDays.put(day)
    // A row can also be stored with just a day type or a cleared total, which is not food yet.
    if (isFirst && isFilled(day) && client && isOwn) tellOfFirstFood(client)
  }

  function changeDay(
    context: ApiContext,
    changes: Partial<Pick<DayRow, 'total' | 'dayType'>>,
  ): Response {
    const diarist = write(context)
    const today = dayOf(context, diarist)
    const day = readDate(context)
    refuseFarFuture(day, today)
    // Only the given fields are replaced, so entries survive when a total or day type is set.
    keepDay(diarist, { ...diaryDay(diarist.ownerId, day), ...changes }, today)
    return context.body(null, 204)
  }

  routes.get(`${path}/day/:date`, (context) => {
    const diarist = read(context)
    return context.json(describeDay(diarist.ownerId, readDate(context), dayOf(context, diarist)))
  })

  routes.post(`${path}/entries`, async (context) => {
    const diarist = write(context)
    const entered = await readBody(context, newEntry)
    const food = findVisibleFood(diarist, entered.catalogItemId)
    // Amounts are stored as plain numbers in the food's unit, so grams can't stand in for
    // millilitres.
    if (entered.amountUnit !== food.quantityUnit) {
      throw problem(400, { detail: 'Продукт измеряется в других единицах. Выберите его заново.' })
    }
    const instant = new Date(entered.consumedAt)
    const today = dayOf(context, diarist)
    // The day comes from the moment of eating in the owner's time zone, not from the UTC date. For
    // an owner at UTC+3, 22:30 UTC on 9 March belongs to 10 March.
    const day = dayOf(context, diarist, instant)
    refuseFarFuture(day, today)
    const entry: DiaryEntryAnswer = {
      id: randomUUID(),
      ...snapshotOf(food, entered.amount),
      mealType: MEALS[entered.mealTypeId - 1] ?? 'Snack',
      consumedAt: instant.toISOString(),
      createdByTrainerId: isOwn ? null : diarist.practiceId,
    }
    // Read after the body has arrived, with no await before the row is stored, so an entry added
    // in the meantime isn't overwritten.
    const row = diaryDay(diarist.ownerId, day)
    keepDay(diarist, { ...row, entries: [...row.entries, entry] }, today)
    return context.json(entry.id, 201)
  })

  routes.patch(`${path}/entries/:entryId/amount`, async (context) => {
    const diarist = write(context)
    const entered = await readBody(context, z.strictObject({ amount }))
    return changeEntry(context, diarist, (entry) => [rescale(entry, entered.amount)])
  })

  routes.patch(`${path}/entries/:entryId/food`, async (context) => {
    const diarist = write(context)
    const { catalogItemId } = await readBody(context, z.strictObject({ catalogItemId: z.string() }))
    const food = findVisibleFood(diarist, catalogItemId)
    // The new snapshot replaces the food's name, values and unit, while the entry's id, meal, time
    // and author stay. The macros are computed anew for the old amount.
    return changeEntry(context, diarist, (entry) => [
      { ...entry, ...snapshotOf(food, entry.amount) },
    ])
  })

  routes.put(`${path}/day/:date/total`, async (context) =>
    changeDay(context, { total: await readBody(context, dayTotal) }),
  )

  // The entries were kept beneath the total, so their sum counts again.
  routes.delete(`${path}/day/:date/total`, (context) => changeDay(context, { total: null }))

  if (isOwn) {
    routes.delete(`${path}/entries/:entryId`, (context) =>
      changeEntry(context, write(context), () => []),
    )

    routes.patch(`${path}/entries/:entryId/meal-type`, async (context) => {
      const diarist = write(context)
      const entered = await readBody(context, z.strictObject({ mealTypeId }))
      // The schema admits only 1 to 4, so the fallback merely satisfies the type.
      const mealType = MEALS[entered.mealTypeId - 1] ?? 'Snack'
      return changeEntry(context, diarist, (entry) => [{ ...entry, mealType }])
    })

    routes.get(`${path}/top-used`, (context) => {
      const diarist = read(context)
      const { limit } = readQuery(context, z.strictObject({ limit: paging(10).pageSize }))
      const uses = usesOf(diarist.ownerId, dayOf(context, diarist))
      // Foods the person can no longer find are dropped before the limit is applied, so they don't
      // take up places in the list.
      const answer = uses.flatMap(({ foodId, ...use }) => {
        const food = findFood(diarist, foodId)
        return food ? [{ food: describeFood(food), ...use }] : []
      })
      return context.json(answer.slice(0, limit))
    })
  }

  if (!isTrainers) continue

  routes.put(`${path}/day/:date/type`, async (context) => {
    const dayType = z.enum(['training', 'rest'], 'Такого типа дня нет')
    // The parsed body has the single key `dayType`, so it can serve directly as the changes to the
    // row.
    return changeDay(context, await readBody(context, z.strictObject({ dayType })))
  })

  routes.delete(`${path}/day/:date/type`, (context) => changeDay(context, { dayType: null }))

  routes.put(`${path}/log-mode`, async (context) => {
    const diarist = write(context)
    const logMode = z.enum(['detailed', 'simple'], 'Такого режима нет')
    diarySettings.put({
      id: diarist.ownerId,
      ...(await readBody(context, z.strictObject({ logMode }))),
    })
    return context.body(null, 204)
  })
}
