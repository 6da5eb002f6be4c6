import { formatPluralCount } from '@/core/format'

import { findRow, type Labels } from './labels'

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

export const EXERCISE_TYPE_SHORT_LABELS: Readonly<Record<ExerciseType, string>> = {
  1: 'Сила',
  2: 'Кардио',
  3: 'Мобильность',
}

/** Exercises of a missing or unknown type are treated as strength exercises. */
export const rowOfType = <Row>(
  table: Readonly<Record<ExerciseType, Row>>,
  typeId: number | null | undefined,
): Row => findRow(table, typeId ?? ExerciseType.Strength) ?? table[ExerciseType.Strength]

export interface MuscleGroupReference {
  id: number
  name: string
}

/** What programs, results and lists show of an exercise. */
export interface ExerciseDetails {
  exerciseTypeId: ExerciseType
  exerciseTypeName: string
  muscleGroups: MuscleGroupReference[]
  equipmentTypeId: number | null
  equipmentTypeName: string | null
  /** How to do the exercise; clients read this. */
  description: string | null
}

/** An exercise of the trainer's own library. */
export interface Exercise extends Omit<ExerciseDetails, 'exerciseTypeId'> {
  id: string
  name: string
  exerciseTypeId: ExerciseType | null
  /** A link to a video elsewhere. */
  videoUrl: string | null
  /** The storage key of an uploaded video. */
  videoKey: string | null
  hasUploadedVideo: boolean
  /** The uploaded video's playable address. */
  videoFileUrl: string | null
  /** The base exercise that this one was cloned from. */
  systemExerciseId: string | null
}

/** An exercise of the base catalogue, which every trainer sees and clones from. */
export interface SystemExercise extends ExerciseDetails {
  id: string
  name: string
  aliases: string[]
}

export interface ExercisePage<T extends Exercise | SystemExercise> {
  items: T[]
  totalCount: number
  pageSize: number
}

export const countExercises = (exercises: number): string =>
  formatPluralCount(exercises, 'упражнение', 'упражнения', 'упражнений')
