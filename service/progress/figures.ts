import * as z from 'zod'

import { MEASUREMENT_LABELS } from '@/domain/progress'

import { problem } from '../api/http'
import { dateIn } from '../api/request'

const weightMessage = 'Вес — больше 0 и не больше 500 кг'
const girthMessage = 'Замер — больше 0 и не больше 500 см'

export const date = z.iso.date('Дата — в виде ГГГГ-ММ-ДД')
export const weight = z.number(weightMessage).positive(weightMessage).max(500, weightMessage)

export const girth = z.object({
  measurementPointId: z
    .number('Такой точки замера нет')
    .refine((id) => id in MEASUREMENT_LABELS, 'Такой точки замера нет'),
  value: z.number(girthMessage).positive(girthMessage).max(500, girthMessage),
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
