import * as z from 'zod'

import { MEASUREMENT_LABELS } from '@/domain/progress'

import { problem } from '../api/http'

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

export function refuseFuture(recordedDate: string, today: string, error_code?: string): void {
  if (recordedDate <= today) return
  throw problem(400, { detail: 'Нельзя записать данные за будущий день', error_code })
}
