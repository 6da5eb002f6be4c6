/*
 * Describes the request bodies that write workout results. The bodies build on each other: skip
 * names the planned exercise and date, completion adds a possible substitution, and record adds
 * status, sets and attachments. A correction addresses a stored result by its id instead. The
 * objects are strict, so an unknown key is refused rather than ignored.
 */
import * as z from 'zod'

import { SET_LIMITS } from '@/domain/figureLimits'

import { date, figureOfSet, figures } from '../programs/routes/schemas'
import { storageKey } from '../storage/keys'

const id = z.string().min(1)

/**
 * Nullable and nullish differ here: difficulty must be sent, if only as null, while feedbackModeId
 * may be left out.
 */
export const recordedSet = z.strictObject({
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
  difficulty: z.literal([1, 2, 3, 4, 5], 'Тяжесть: от 1 до 5').nullable(),
  feedbackModeId: z.literal([1, 2]).nullish(),
})

/**
 * Set numbers identify sets within a result, so they must be unique: 1, 2, 2 leaves two distinct
 * numbers for three sets and is refused. An empty list passes.
 */
const sets = z
  .array(recordedSet)
  .max(100, 'Не больше 100 подходов')
  .refine(
    (sets) => new Set(sets.map(({ setNumber }) => setNumber)).size === sets.length,
    'Номера подходов повторяются',
  )

/**
 * Without a setNumber the file belongs to the exercise as a whole.
 */
export const attachment = z.strictObject({
  storageKey,
  contentType: z.string(),
  fileSize: z.number(),
  setNumber: z.int().min(1).nullish(),
})

const status = z.literal([1, 2, 3, 4])
const note = z.string().max(2000, 'Заметка — не больше 2000 символов').nullish()
const isDeload = z.boolean()
const deloadReasonId = z.literal([1, 2, 3, 4]).nullable()
/**
 * Brings each time to one form with milliseconds, so that 10:00:00Z and 10:00:00.000Z become the
 * same string.
 */
const clientCapturedAtUtc = z.iso.datetime().transform((time) => new Date(time).toISOString())
const clientOperationId = z.string().optional()

const muscleGroup = z.strictObject({ id: z.int(), name: z.string() })

const performedExercise = z.strictObject({
  exerciseId: id,
  exerciseName: z.string(),
  exerciseTypeId: z.literal([1, 2, 3]),
  exerciseTypeName: z.string(),
  muscleGroups: z.array(muscleGroup),
  equipmentTypeId: z.int().nullish(),
  equipmentTypeName: z.string().nullish(),
  description: z.string().nullish(),
  videoUrl: z.string().nullish(),
  videoKey: z.string().nullish(),
})

/** The exercise that was done instead of the planned one. Null takes the replacement back. */
const substitution = {
  allowedSubstitutionId: z.string().nullish(),
  performedExercise: performedExercise.nullish(),
  substitutionReason: z.string().max(500, 'Причина — не больше 500 символов').nullish(),
}

export const skip = z.strictObject({
  programId: id,
  trainingDayId: id,
  exerciseEntryId: id,
  recordedDate: date,
  note,
  isDeload,
  deloadReasonId,
  clientCapturedAtUtc: clientCapturedAtUtc.optional(),
  clientOperationId,
})

/** An exercise that was done as planned. */
export const completion = skip.extend(substitution)

export const record = completion.extend({
  status,
  sets,
  attachmentKeys: z.array(attachment).optional(),
})

/** Only trainers can choose exercises that aren't among the program's alternatives. */
export const libraryPick = {
  adHocExerciseId: z.string().optional(),
  adHocSystemExerciseId: z.string().optional(),
}

/**
 * Takes the output types, after transforms. Whatever goes beyond a skip is optional, so one type
 * fits skips, completions and records alike.
 */
export type NewResult = z.output<typeof skip> &
  Partial<z.output<typeof record>> & { adHocExerciseId?: string; adHocSystemExerciseId?: string }

/**
 * The sets are required and the status isn't. Unlike in a new result, the time of capture must be
 * given.
 */
export const correction = z.strictObject({
  resultId: id,
  recordedDate: date,
  status: status.optional(),
  sets,
  note,
  ...substitution,
  clientCapturedAtUtc,
  clientOperationId,
})

/** A record that found its exercise recorded already. What it doesn't name stays. */
export const repeatedRecord = z
  .strictObject({
    status,
    sets,
    note,
    isDeload,
    deloadReasonId,
    ...substitution,
    clientCapturedAtUtc,
  })
  .partial()
