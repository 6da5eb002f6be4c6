/*
 * Pairs numeric ids with the Russian labels that people read. Constant objects give names to ids,
 * label tables turn an id into text, and the option lists for select controls are computed once,
 * when the module loads, so a table has to stand above the list built from it. A few small
 * functions work on single values: they word a weekly count, turn a split's name into its id, or
 * test an equipment id.
 */
import { formatPluralCount } from '@/core/format'

/** Labels by id. An id that a table lacks is shown by the name that came with the record. */
type Labels = Readonly<Record<number, string>>

/** What a select control offers for a label table, in ascending order of the ids. */
export function labelOptions<Id extends number>(
  labels: Readonly<Record<Id, string>>,
): { id: Id; label: string }[] {
  // Object.keys returns whole-number keys as strings in ascending order, however the table is
  // written, so no sort is needed. The filter narrows the numbers back to `Id` for the compiler;
  // it would also drop a key that isn't a number, since NaN isn't in the table.
  return Object.keys(labels)
    .map(Number)
    .filter((id): id is Id => id in labels)
    .map((id) => ({ id, label: labels[id] }))
}

/** Weekdays count from 0, Sunday. */
export const WEEKDAY_LABELS: Labels = {
  0: 'Воскресенье',
  1: 'Понедельник',
  2: 'Вторник',
  3: 'Среда',
  4: 'Четверг',
  5: 'Пятница',
  6: 'Суббота',
}

/**
 * The order is written out because a Russian week starts on Monday, while Sunday has the value 0
 * and `labelOptions` would put it first. These options carry `value`, not the `id` that
 * `labelOptions` gives.
 */
export const WEEKDAY_OPTIONS = [1, 2, 3, 4, 5, 6, 0].map((value) => ({
  value,
  label: WEEKDAY_LABELS[value] ?? '',
}))

/**
 * The constant and the type share one name: the constant supplies the ids at run time, the type is
 * their union, here 1 | 2. A mode added to the constant widens the type as well.
 */
export const ScheduleMode = { Weekdays: 1, Frequency: 2 } as const
export type ScheduleMode = (typeof ScheduleMode)[keyof typeof ScheduleMode]

/**
 * Keyed by the union instead of `Labels`, so the compiler demands a label for each mode.
 */
export const SCHEDULE_MODE_LABELS: Readonly<Record<ScheduleMode, string>> = {
  1: 'По дням недели',
  2: 'По частоте',
}

export const SCHEDULE_MODE_OPTIONS = labelOptions(SCHEDULE_MODE_LABELS)

/**
 * Russian says 1 раз, 2 раза, 5 раз: the first and third forms coincide, but both must be passed,
 * in this order.
 */
export function timesPerWeekLabel(times: number): string {
  return `${formatPluralCount(times, 'раз', 'раза', 'раз')}/нед.`
}

export const TIMES_PER_WEEK_OPTIONS = [1, 2, 3, 4, 5, 6, 7].map((value) => ({
  value,
  label: timesPerWeekLabel(value),
}))

/**
 * exercise.ts exports an equal table under this name, so a label changed here has to be changed
 * there too.
 */
export const MUSCLE_GROUP_LABELS: Labels = {
  1: 'Грудь',
  2: 'Широчайшие',
  3: 'Средняя спина',
  4: 'Разгибатели спины',
  5: 'Передние дельты',
  6: 'Средние дельты',
  7: 'Задние дельты',
  8: 'Бицепс',
  9: 'Трицепс',
  10: 'Предплечья',
  11: 'Квадрицепс',
  12: 'Бицепс бедра',
  13: 'Ягодицы',
  14: 'Икры',
  15: 'Пресс',
  16: 'Трапеции',
}

export type TrainingSplit = 1 | 2 | 3 | 4 | 5

/**
 * `satisfies` checks the ids against `TrainingSplit` but keeps the literal keys, from which
 * `SplitName` is derived.
 */
export const SPLIT_ID_BY_NAME = {
  'Full Body': 1,
  'Upper/Lower': 2,
  'Push/Pull/Legs': 3,
  'Bro Split': 4,
  Custom: 5,
} as const satisfies Record<string, TrainingSplit>

export type SplitName = keyof typeof SPLIT_ID_BY_NAME

export const SPLIT_LABELS: Readonly<Record<TrainingSplit, string>> = {
  1: 'Всё тело',
  2: 'Верх / Низ',
  3: 'Тяни / Толкай / Ноги',
  4: 'Сплит по группам',
  5: 'Своя',
}

/**
 * Looks at own keys only, so that inherited names such as "toString" don't pass as splits.
 */
function isSplitName(name: string): name is SplitName {
  return Object.hasOwn(SPLIT_ID_BY_NAME, name)
}

/**
 * The match is exact: "Full Body" gives 1, but "full body", an empty string, null and undefined
 * give null.
 */
export function splitIdFromName(name: string | null | undefined): TrainingSplit | null {
  return name && isSplitName(name) ? SPLIT_ID_BY_NAME[name] : null
}

export const ClientStatus = {
  Invited: 1,
  Registered: 2,
  Active: 3,
  Paused: 4,
  Archived: 5,
} as const
export type ClientStatus = (typeof ClientStatus)[keyof typeof ClientStatus]

export const CLIENT_STATUS_LABELS: Readonly<Record<ClientStatus, string>> = {
  1: 'Приглашён',
  2: 'Зарегистрирован',
  3: 'Активный',
  4: 'На паузе',
  5: 'Архив',
}

export const CLIENT_GOAL_LABELS: Labels = {
  1: 'Набор массы',
  2: 'Сушка',
  3: 'Рекомпозиция',
  4: 'Здоровье',
}

export const CLIENT_LEVEL_LABELS: Labels = { 1: 'Новичок', 2: 'Средний', 3: 'Продвинутый' }

/**
 * Names just the id that `isBodyweightEquipment` compares with; the other kinds of equipment
 * appear only in the label table.
 */
export const EquipmentType = { Bodyweight: 5 } as const

export const EQUIPMENT_TYPE_LABELS: Labels = {
  1: 'Штанга',
  2: 'Гантели',
  3: 'Тренажёр',
  4: 'Кабель',
  5: 'Собственный вес',
  6: 'Резиновые ленты',
  7: 'Гиря',
  8: 'Беговая дорожка',
  9: 'Велотренажёр',
  10: 'Гребной тренажёр',
  11: 'Эллипс',
  12: 'Степпер',
  13: 'Скакалка',
  14: 'Массажный ролик',
}

/**
 * Missing equipment doesn't count as bodyweight: null and undefined give false.
 */
export function isBodyweightEquipment(equipmentTypeId: number | null | undefined): boolean {
  return equipmentTypeId === EquipmentType.Bodyweight
}

export const ExerciseType = { Strength: 1, Cardio: 2, Mobility: 3 } as const
export type ExerciseType = (typeof ExerciseType)[keyof typeof ExerciseType]

export const EXERCISE_TYPE_LABELS: Readonly<Record<ExerciseType, string>> = {
  1: 'Силовое',
  2: 'Кардио',
  3: 'Мобильность',
}

/**
 * Only strength is shorter here; the other two labels equal those of `EXERCISE_TYPE_LABELS`.
 */
export const EXERCISE_TYPE_SHORT_LABELS: Readonly<Record<ExerciseType, string>> = {
  1: 'Сила',
  2: 'Кардио',
  3: 'Мобильность',
}

/**
 * `None` is 0 and therefore falsy, so a plain truth test can't tell it from a missing value.
 */
export const IntensityTechnique = { None: 0, DropSet: 1, MyoReps: 2 } as const
export type IntensityTechnique = (typeof IntensityTechnique)[keyof typeof IntensityTechnique]

/** How clients rate their sets: on the five-step scale, or with RPE and RIR numbers. */
export const ClientFeedbackMode = { Simple: 1, Advanced: 2 } as const
export type ClientFeedbackMode = (typeof ClientFeedbackMode)[keyof typeof ClientFeedbackMode]

export const CLIENT_FEEDBACK_MODE_LABELS: Readonly<Record<ClientFeedbackMode, string>> = {
  1: 'Простая шкала',
  2: 'Числа RPE/RIR',
}

/**
 * Shares 1 and 2 with `ClientFeedbackMode` and adds 0. A client's mode can thus be assigned to a
 * set's mode, but not the other way round without ruling out `None`.
 */
export const SetFeedbackMode = { None: 0, Simple: 1, Advanced: 2 } as const
export type SetFeedbackMode = (typeof SetFeedbackMode)[keyof typeof SetFeedbackMode]

/**
 * The scale rises with effort, from 1 for easy to 5 for the limit.
 */
export const DIFFICULTY_LABELS: Labels = {
  1: 'легко',
  2: 'комфортно',
  3: 'ощутимо',
  4: 'тяжело',
  5: 'на пределе',
}

export const DeloadReason = { Illness: 1, Menstruation: 2, Fatigue: 3, Other: 4 } as const
export type DeloadReason = (typeof DeloadReason)[keyof typeof DeloadReason]

export const DELOAD_REASON_LABELS: Readonly<Record<DeloadReason, string>> = {
  1: 'Болезнь',
  2: 'Месячные',
  3: 'Общее утомление',
  4: 'Другое',
}

/**
 * `DropSet` is 3 here but 1 in `IntensityTechnique`. Both are plain numbers, so the compiler may
 * accept one in place of the other.
 */
export const ExerciseGroupType = { Superset: 1, GiantSet: 2, DropSet: 3 } as const
export type ExerciseGroupType = (typeof ExerciseGroupType)[keyof typeof ExerciseGroupType]

/**
 * The ids have a gap: 4 has a label in the table below but no name here.
 */
export const CheckInMetricType = {
  Weight: 1,
  Measurements: 2,
  Photo: 3,
  Custom: 5,
  Video: 6,
} as const

export const CHECK_IN_METRIC_LABELS: Labels = {
  1: 'Вес',
  2: 'Замеры',
  3: 'Фото',
  4: 'Ответ на вопрос',
  5: 'Произвольное',
  6: 'Видео',
}

/**
 * The ids don't follow the length of the interval: daily is 4, after monthly, so sorting by id
 * doesn't sort by frequency.
 */
export const CHECK_IN_FREQUENCY_LABELS: Labels = {
  1: 'Еженедельно',
  2: 'Раз в 2 недели',
  3: 'Ежемесячно',
  4: 'Ежедневно',
}

/**
 * Names four of the nine measurements labelled below, so it can't serve as the full list.
 */
export const MeasurementType = { Chest: 1, Waist: 2, Biceps: 4, Shoulders: 7 } as const

export const MEASUREMENT_LABELS: Labels = {
  1: 'Грудь',
  2: 'Талия',
  3: 'Бёдра',
  4: 'Бицепс',
  5: 'Бедро',
  6: 'Голень',
  7: 'Плечи',
  8: 'Шея',
  9: 'Предплечье',
}

/**
 * Ids 2, 5 and 6 have only labels; take the complete set of question types from the table below.
 */
export const QuestionType = { ShortText: 1, MultipleChoice: 3, Checkbox: 4 } as const

export const QUESTION_TYPE_LABELS: Labels = {
  1: 'Короткий текст',
  2: 'Длинный текст',
  3: 'Множественный выбор',
  4: 'Чекбоксы',
  5: 'Число',
  6: 'Дата',
}

/**
 * The ids jump from 17 to 40, so they can't be used as positions or counted through.
 */
export const NotificationType = {
  ProgramActivated: 1,
  ProgramExpired: 2,
  MacrosUpdated: 3,
  CheckInFeedback: 4,
  CheckInSubmitted: 5,
  QuestionnaireSubmitted: 6,
  MissedWorkout: 7,
  OverdueCheckIn: 8,
  Inactivity: 9,
  LowCompliance: 10,
  ProgramExpirationWarning: 11,
  CheckInPending: 12,
  MultipleCheckInsMissed: 13,
  WorkoutCompleted: 14,
  DeloadInitiated: 15,
  WorkoutFeedback: 16,
  ClientRegistered: 17,
  FirstDiaryEntryLogged: 40,
  DailyMacroDeviationDetected: 41,
  FoodDiaryWeeklyCompliance: 42,
} as const
export type NotificationType = (typeof NotificationType)[keyof typeof NotificationType]

/**
 * Typed as `Labels`, so the compiler doesn't report a notification type without a label; add one
 * here along with each new type.
 */
export const NOTIFICATION_TYPE_LABELS: Labels = {
  1: 'Программа активирована',
  2: 'Программа истекла',
  3: 'Макросы обновлены',
  4: 'Фидбек по чек-ину',
  5: 'Чек-ин отправлен',
  6: 'Анкета заполнена',
  7: 'Пропущена тренировка',
  8: 'Просрочен чек-ин',
  9: 'Неактивность',
  10: 'Низкая комплаентность',
  11: 'Программа скоро истечёт',
  12: 'Чек-ин ожидает',
  13: 'Несколько чек-инов пропущено',
  14: 'Тренировка записана',
  15: 'Разгрузочная тренировка',
  16: 'Фидбек по тренировке',
  17: 'Новый клиент',
  40: 'Дневник питания запущен',
  41: 'Отклонение от плана питания',
  42: 'Итоги недели по питанию',
}

export const ClientDraftStatus = { InProgress: 1, Completed: 2, Converted: 3 } as const
export type ClientDraftStatus = (typeof ClientDraftStatus)[keyof typeof ClientDraftStatus]
