/*
 * Holds the zod schemas for the request bodies of programs and templates, along with field groups
 * that other schemas are built from. Some exports are plain objects of fields, such as `period`
 * and `figures`, so that they can be spread into a strict object; others are finished schemas. The
 * objects are strict, so an unknown key is an error and is not silently dropped. Messages are
 * shown to users, hence the Russian texts.
 */
import * as z from 'zod'

import { MOST_SETS, SET_LIMITS, WEEKS_LIMITS, type FigureLimits } from '@/domain/figureLimits'
import type { Prescription, PrescriptionSavePayload, SetTargets } from '@/domain/prescription'
import type { DaySchedule } from '@/domain/schedule'
import { IntensityTechnique } from '@/domain/technique'

import { figure } from '../../api/figure'

/**
 * Trimming comes before the length checks, so a name of spaces only counts as empty, and spaces at
 * the ends do not count towards the limit.
 */
export const nameOf = (what: string, longest = 200) =>
  z
    .string(`Укажите название ${what}`)
    .trim()
    .min(1, `Укажите название ${what}`)
    .max(longest, `Название — не больше ${longest} символов`)

export const splitId = z.literal([1, 2, 3, 4, 5], 'Выберите сплит')

export const date = z.iso.date('Дата — в виде ГГГГ-ММ-ДД')

export const period = { startDate: date, weeks: figure(WEEKS_LIMITS, 'Длительность в неделях') }

/**
 * The same message is passed to the type check and both bounds, so a wrong type and a number out
 * of range read alike.
 */
const weekdayMessage = 'День недели — число от 0 (воскресенье) до 6'
const weekday = z.int(weekdayMessage).min(0, weekdayMessage).max(6, weekdayMessage)
const timesMessage = 'Тренировок в неделю — от 1 до 7'
const timesPerWeek = z.int(timesMessage).min(1, timesMessage).max(7, timesMessage)

const scheduleMessage = 'Укажите либо день недели, либо число тренировок в неделю'

export const dayName = z.strictObject({ name: nameOf('дня') })

/**
 * Exactly one of the two must be set. Weekday 1 with null times gives false !== true and passes;
 * both null or both set give equal sides and fail.
 */
const hasOneSchedule = ({ dayOfWeek, timesPerWeek }: DaySchedule): boolean =>
  (dayOfWeek === null) !== (timesPerWeek === null)

export const day = dayName
  .extend({ dayOfWeek: weekday.nullable(), timesPerWeek: timesPerWeek.nullable() })
  .refine(hasOneSchedule, scheduleMessage)

/**
 * A template's day may omit `timesPerWeek`, which then becomes null, so the weekday must be set
 * for the check to pass.
 */
const dayOfTemplate = dayName
  .extend({ dayOfWeek: weekday.nullable(), timesPerWeek: timesPerWeek.nullable().default(null) })
  .refine(hasOneSchedule, scheduleMessage)

const feedbackMode = z.literal([1, 2], 'Выберите режим обратной связи').nullable()
const scheduleMode = z.literal([1, 2], 'Выберите режим расписания')

/**
 * Maps a day's id to its weekday.
 */
const weekdaysByDayId = z.record(z.string(), weekday).nullable()

const header = z.strictObject({
  name: nameOf('программы'),
  splitId,
  clientFeedbackModeId: feedbackMode,
})

/** The schedule is sent only when it changes. */
export const settings = header.extend({
  scheduleModeId: scheduleMode.optional(),
  weekdaysByDayId: weekdaysByDayId.optional(),
})

/**
 * Unlike a program's settings, a template's must name the schedule mode each time, and
 * `weekdaysByDayId` may be null.
 */
export const templateSettings = header.extend({ scheduleModeId: scheduleMode, weekdaysByDayId })

export const newTemplate = header.extend({
  scheduleModeId: scheduleMode,
  days: z.array(dayOfTemplate),
})

/**
 * Null is accepted and means that the set has no such figure.
 */
export const figureOfSet = (name: string, limits: FigureLimits) => figure(limits, name).nullable()

/** Figures of planned and recorded sets. */
export const figures = {
  weight: figureOfSet('Вес', SET_LIMITS.weight),
  reps: figureOfSet('Повторения', SET_LIMITS.reps),
  rpe: figureOfSet('RPE', SET_LIMITS.rpe),
  rir: figureOfSet('RIR', SET_LIMITS.rir),
  time: figureOfSet('Время', SET_LIMITS.time),
  distance: figureOfSet('Дистанция', SET_LIMITS.distance),
  heartRate: figureOfSet('Пульс', SET_LIMITS.heartRate),
}

/**
 * Shared by the prescription as a whole and the rows for individual sets. `satisfies` makes the
 * compiler complain when `SetTargets` gains a field that has no schema here.
 */
const targets = {
  repsMin: figures.reps,
  repsMax: figures.reps,
  rpe: figures.rpe,
  rir: figures.rir,
  tempo: z.unknown(),
  restSeconds: figures.time,
  weight: figures.weight,
  durationSeconds: figures.time,
  targetHrMin: figures.heartRate,
  targetHrMax: figures.heartRate,
  distanceMeters: figures.distance,
  holdSeconds: figures.time,
} satisfies Record<keyof SetTargets, z.ZodType>

const setsMessage = `Подходы — целое число от 1 до ${MOST_SETS}`

/**
 * Adds the number of sets, which a single row does not have.
 */
const prescription = {
  sets: z.int(setsMessage).min(1, setsMessage).max(MOST_SETS, setsMessage),
  ...targets,
} satisfies Record<keyof Prescription, z.ZodType>

/**
 * The allowed ids are taken from the domain object, so a technique added there is accepted without
 * a change here.
 */
const technique = z.literal(Object.values(IntensityTechnique), 'Такой техники нет')

/**
 * A single set may have a null technique, while the prescription as a whole must name one.
 */
const setRow = z.strictObject({
  setNumber: z.int().min(1),
  ...targets,
  intensityTechniqueId: technique.nullable(),
})

/**
 * The annotation ties the schema's output to the payload type that `readWork` is given, so a drift
 * between them shows at compile time.
 */
export const work: z.ZodType<PrescriptionSavePayload> = z.strictObject({
  ...prescription,
  intensityTechniqueId: technique,
  individualSetPrescriptions: z.array(setRow),
})

export const exerciseReference = z.strictObject({ exerciseId: z.string('Выберите упражнение') })

/** A new exercise, whose sets are all alike. */
export const newEntry = exerciseReference.extend({
  ...prescription,
  intensityTechniqueId: technique,
})

/** Empty texts become null. */
export const optionalText = (longest: number, message: string) =>
  z
    .string(message)
    .trim()
    .max(longest, message)
    .nullable()
    .transform((text) => text || null)
