import * as z from 'zod'

import { date, target, whole } from '../programs/routes/schemas'

const id = z.string().min(1)
const time = whole(0, 86_400, 'Время — целое число секунд, не больше суток')
const heartRate = whole(0, 250, 'Пульс — целое число, не больше 250')

const set = z.object({
  setNumber: z.int().min(1),
  weight: target(0, 1000, 'Вес — от 0 до 1000 кг'),
  reps: whole(0, 1000, 'Повторения — целое число, не больше 1000'),
  rpe: target(1, 10, 'RPE — от 1 до 10'),
  rir: target(0, 5, 'RIR — от 0 до 5'),
  durationSeconds: time,
  avgHr: heartRate,
  maxHr: heartRate,
  distanceMeters: whole(0, 1_000_000, 'Дистанция — целое число метров, не больше 1000 км'),
  holdSeconds: time,
  difficulty: whole(1, 5, 'Тяжесть — от 1 до 5'),
  feedbackModeId: z.literal([1, 2]).nullish(),
})

const sets = z
  .array(set)
  .max(100, 'Не больше 100 подходов')
  .refine(
    (sets) => new Set(sets.map(({ setNumber }) => setNumber)).size === sets.length,
    'Номера подходов повторяются',
  )

export const attachment = z.object({
  storageKey: z.string().regex(/^[\w/-]+\.(mp4|mov)$/, 'Сначала загрузите видео'),
  contentType: z.string(),
  fileSize: z.number(),
  setNumber: z.int().min(1).nullish(),
})

/** What is told of an exercise, at first or as a correction. */
export const content = z.object({
  status: z.literal([1, 2, 3, 4]).optional(),
  sets: sets.optional(),
  note: z.string().max(2000, 'Заметка — не больше 2000 символов').nullish(),
  isDeload: z.boolean().optional(),
  deloadReasonId: z.literal([1, 2, 3, 4]).nullish(),
  allowedSubstitutionId: z.string().nullish(),
  adHocExerciseId: z.string().nullish(),
  adHocSystemExerciseId: z.string().nullish(),
  performedExercise: z.object({ exerciseId: id }).nullish(),
  substitutionReason: z.string().max(500, 'Причина — не больше 500 символов').nullish(),
  clientCapturedAtUtc: z.iso
    .datetime()
    .transform((time) => new Date(time).toISOString())
    .optional(),
  clientOperationId: z.string().optional(),
})

export const creation = content.extend({
  programId: id,
  trainingDayId: id,
  exerciseEntryId: id,
  recordedDate: date,
  attachmentKeys: z.array(attachment).default([]),
})

export type NewResult = z.output<typeof creation>
