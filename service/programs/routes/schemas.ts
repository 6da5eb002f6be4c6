import * as z from 'zod'

import type { Prescription, PrescriptionSavePayload, SetTargets } from '@/domain/prescription'
import type { DaySchedule } from '@/domain/schedule'
import { IntensityTechnique } from '@/domain/technique'

export const nameOf = (what: string, longest = 200) =>
  z
    .string(`Укажите название ${what}`)
    .trim()
    .min(1, `Укажите название ${what}`)
    .max(longest, `Название — не больше ${longest} символов`)

export const splitId = z.literal([1, 2, 3, 4, 5], 'Выберите сплит')

export const date = z.iso.date('Дата — в виде ГГГГ-ММ-ДД')

const weeksMessage = 'Длительность — от 1 до 52 недель'
const weeks = z.int(weeksMessage).min(1, weeksMessage).max(52, weeksMessage)

export const period = { startDate: date, weeks }

const weekdayMessage = 'День недели — число от 0 (воскресенье) до 6'
const weekday = z.int(weekdayMessage).min(0, weekdayMessage).max(6, weekdayMessage)
const timesMessage = 'Тренировок в неделю — от 1 до 7'
const timesPerWeek = z.int(timesMessage).min(1, timesMessage).max(7, timesMessage)

const scheduleMessage = 'Укажите либо день недели, либо число тренировок в неделю'

const day = z
  .object({
    name: nameOf('дня'),
    dayOfWeek: weekday.nullable().default(null),
    timesPerWeek: timesPerWeek.nullable().default(null),
  })
  .refine(
    ({ dayOfWeek, timesPerWeek }) => dayOfWeek === null || timesPerWeek === null,
    scheduleMessage,
  )

const hasSchedule = ({ dayOfWeek, timesPerWeek }: DaySchedule): boolean =>
  dayOfWeek !== null || timesPerWeek !== null

export const newDay = day.refine(hasSchedule, scheduleMessage)

/** The name alone leaves the schedule as it is. */
export const changedDay = day.transform((day) => (hasSchedule(day) ? day : { name: day.name }))

const feedbackMode = z.literal([1, 2], 'Выберите режим обратной связи').nullable()
const scheduleMode = z.literal([1, 2], 'Выберите режим расписания')

export const settings = z.object({
  name: nameOf('программы'),
  splitId,
  clientFeedbackModeId: feedbackMode,
  scheduleModeId: scheduleMode.nullish(),
  weekdaysByDayId: z.record(z.string(), weekday).nullish(),
})

export const newTemplate = settings.omit({ weekdaysByDayId: true }).extend({
  scheduleModeId: scheduleMode,
  days: z.array(newDay),
})

export const target = (lowest: number, highest: number, message: string) =>
  z.number(message).min(lowest, message).max(highest, message).nullable().default(null)

export const whole = (lowest: number, highest: number, message: string) =>
  z.int(message).min(lowest, message).max(highest, message).nullable().default(null)

const repetitions = whole(1, 1000, 'Повторения — целое число от 1 до 1000')
const seconds = whole(0, 86_400, 'Время — целое число секунд, не больше суток')
const heartRate = whole(30, 250, 'Пульс — целое число от 30 до 250')

const targets = {
  repsMin: repetitions,
  repsMax: repetitions,
  rpe: target(1, 10, 'RPE — от 1 до 10'),
  rir: target(0, 5, 'RIR — от 0 до 5'),
  tempo: z.unknown().default(null),
  restSeconds: seconds,
  weight: target(0, 1000, 'Вес — от 0 до 1000 кг'),
  durationSeconds: seconds,
  targetHrMin: heartRate,
  targetHrMax: heartRate,
  distanceMeters: target(0, 1_000_000, 'Дистанция — от 0 до 1000 км'),
  holdSeconds: seconds,
} satisfies Record<keyof SetTargets, z.ZodType>

const setsMessage = 'Подходы — целое число от 1 до 20'

const prescription = {
  sets: z.int(setsMessage).min(1, setsMessage).max(20, setsMessage),
  ...targets,
} satisfies Record<keyof Prescription, z.ZodType>

const technique = z.literal(Object.values(IntensityTechnique), 'Такой техники нет')

export const work: z.ZodType<PrescriptionSavePayload> = z.object({
  ...prescription,
  intensityTechniqueId: technique.default(0),
  individualSetPrescriptions: z
    .array(
      z.object({
        setNumber: z.int().min(1),
        ...targets,
        intensityTechniqueId: technique.nullable().default(null),
      }),
    )
    .nullish()
    .transform((sets) => sets ?? []),
})

export const exerciseReference = z.object({ exerciseId: z.string('Выберите упражнение') })

/** An empty text is none. */
export const optionalText = (longest: number, message: string) =>
  z
    .string(message)
    .trim()
    .max(longest, message)
    .nullable()
    .default(null)
    .transform((text) => text || null)
