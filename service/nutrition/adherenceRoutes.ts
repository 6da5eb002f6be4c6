/*
 * Answers questions about how well a client keeps to the plan: calories against targets over a
 * period, how many recent days have records, and how the targets changed. Each handler starts with
 * `clientOf`, which checks access and yields the client's id. Diary rows, target rows and day
 * types are then matched by date. Dates are ISO strings, so comparing them as text follows the
 * calendar.
 */
import * as z from 'zod'

import type {
  AdherenceDay,
  DiarySummary,
  TargetHistoryEntry,
  WeekAdherence,
} from '@/domain/foodAdherence'

import { createRoutes, readQuery, type ApiContext } from '../api/http'
import { ownClient } from '../api/ownClient'
import { clientToday } from '../api/request'
import { addDays } from '../dates'
import { date } from '../progress/figures'
import { measureOf, pickMacros } from './days'
import { DayTypes } from './dayTypes'
import { diaryDay, eatenOn, filledDaysOf } from './diary'
import { targetsOf, type TargetRow } from './targets'

const period = z.strictObject({
  days: z.coerce.number().int().min(1).max(92).default(7),
  startDate: date.optional(),
})

/** A client's adherence to the plan. All dates are in the client's time zone. */
export const routes = createRoutes().basePath('/food-diary/clients/:clientId')

function clientOf(context: ApiContext): { id: string; today: string } {
  const client = ownClient(context, context.req.param('clientId') ?? '')
  return { id: client.id, today: clientToday(context, client) }
}

routes.get('/week-adherence', (context) => {
  const { id, today } = clientOf(context)
  // Without a start date, the period ends today: 7 days begin at today minus 6. A given start date
  // counts forward, so the period may reach into the future.
  const { days: count, startDate = addDays(today, 1 - count) } = readQuery(context, period)
  const dates = Array.from({ length: count }, (_, index) => addDays(startDate, index))
  const targets = targetsOf(id)
  const dayTypes = DayTypes.of(id, today, startDate, dates.at(-1))
  const days = dates.map((date): AdherenceDay => {
    const day = diaryDay(id, date)
    // Food on future days is only planned, so they are reported as empty. `measureOf` still gets
    // the full row, because the chosen day type affects the target.
    const { entries, total } = date > today ? { entries: [], total: null } : day
    return {
      date,
      entriesCount: entries.length,
      hasDayTotal: total !== null,
      totalCalories: eatenOn({ entries, total }).calories,
      targetCalories: measureOf(day, targets, dayTypes).target?.calories ?? null,
    }
  })
  const answer: WeekAdherence = { days }
  return context.json(answer)
})

routes.get('/summary', (context) => {
  const { id, today } = clientOf(context)
  const filled = filledDaysOf(id, today)
  const countSince = (since: string): number => filled.filter(({ date }) => date >= since).length
  const latest = filled.at(-1)
  // The times are ISO strings in UTC, so a text sort puts the latest one last.
  const times = latest?.entries.map(({ consumedAt }) => consumedAt).sort()
  const answer: DiarySummary = {
    // a day's total has no time, so noon is used
    lastEntryAt: latest ? (times?.at(-1) ?? `${latest.date}T12:00:00.000Z`) : null,
    last7DaysWithEntries: countSince(addDays(today, -6)),
    last30DaysWithEntries: countSince(addDays(today, -29)),
  }
  return context.json(answer)
})

/** Adds the targets for training days to the reason, since the list has no place for them. */
function explain({ changeReason, trainingDayMacros }: TargetRow): string | null {
  const training = trainingDayMacros && `в тренировочные дни ${trainingDayMacros.calories} ккал`
  // Drops missing parts before joining; if nothing is left, the empty string becomes null.
  return [changeReason, training].filter(Boolean).join('; ') || null
}

routes.get('/target-history', (context) => {
  const history = targetsOf(clientOf(context).id)
  // The newest row comes first, so a row ends on the day its predecessor in the list takes effect.
  // The first row has no predecessor and stays open with null.
  const answer = history.map((row, index): TargetHistoryEntry => ({
    ...pickMacros(row),
    effectiveFrom: row.effectiveFrom,
    effectiveUntil: history[index - 1]?.effectiveFrom ?? null,
    changeReason: explain(row),
  }))
  return context.json(answer)
})
