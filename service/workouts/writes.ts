import * as z from 'zod'

import { SET_LIMITS } from '@/domain/figureLimits'

import { date, figureOfSet, figures } from '../programs/routes/schemas'

const id = z.string().min(1)

export const recordedSet = z.object({
  setNumber: z.int().min(1),
  weight: figures.weight,
  reps: figureOfSet('Повторения', { ...SET_LIMITS.reps, min: 0 }), // 0 for a failed set
  rpe: figures.rpe,
  rir: figures.rir,
  durationSeconds: figures.time,
  avgHr: figures.heartRate,
  maxHr: figures.heartRate,
  distanceMeters: figures.distance,
  holdSeconds: figures.time,
  difficulty: z.literal([1, 2, 3, 4, 5], 'Тяжесть: от 1 до 5').nullable().default(null),
  feedbackModeId: z.literal([1, 2]).nullish(),
})

const sets = z
  .array(recordedSet)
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

/** The content of new results and of corrections. */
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
