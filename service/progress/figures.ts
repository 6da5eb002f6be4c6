import * as z from 'zod'

import { PROGRESS_LIMITS } from '@/domain/figureLimits'
import { MEASUREMENT_LABELS } from '@/domain/progress'

import { figure } from '../api/figure'
import { problem } from '../api/http'
import { dateIn } from '../api/request'

export const date = z.iso.date('Дата — в виде ГГГГ-ММ-ДД')
export const weight = figure(PROGRESS_LIMITS.weight)

export const girth = z.strictObject({
  measurementPointId: z
    .number('Такой точки замера нет')
    .refine((id) => id in MEASUREMENT_LABELS, 'Такой точки замера нет'),
  value: figure(PROGRESS_LIMITS.girth, 'Замер'),
})

/** The easternmost time zone, UTC+14, where each day begins first. */
const EAST = 'Pacific/Kiritimati'

/**
 * Accepts each day that has begun anywhere on earth: people who fly west go on with the workout of a day
 * that is still to come at their new place.
 */
export function refuseFuture(recordedDate: string, error_code?: string): void {
  if (recordedDate <= dateIn(EAST, new Date())) return
  throw problem(400, { detail: 'Нельзя записать данные за будущий день', error_code })
}
