import { formatNumber } from '@/core/format'
import type { ExerciseType } from '@/domain/exercise'
import { isCardioType, isMobilityType } from '@/domain/prescription'
import { formatDistance, formatDuration, formatValueRange } from '@/domain/prescriptionFormats'
import { sumVolume } from '@/domain/volume'
import { DIFFICULTY_LABELS, SetFeedbackMode, type RecordedSet } from '@/domain/workout'

type Sets = readonly RecordedSet[]
type Value = string | number | null | undefined

interface Column {
  heading: string
  /** What an abbreviated heading stands for. */
  title?: string
  /** Nothing for a set without a value. */
  show: (set: RecordedSet) => Value
  /** The record that the value was. */
  record?: (set: RecordedSet) => string | false | undefined
  /** The value in a word. */
  word?: (set: RecordedSet) => string | undefined
}

export interface SetsTable {
  caption: string
  columns: Column[]
  /** Of all sets together. */
  total?: string
}

/** No time and no distance are no result. */
const formatDone = (amount: number | null, format: (amount: number) => string): Value =>
  amount ? format(amount) : null

/** The simple scale takes the place of these numbers. */
const ifRated = ({ feedbackModeId }: RecordedSet, value: Value): Value =>
  feedbackModeId === SetFeedbackMode.Simple ? null : value

const WEIGHT: Column = {
  heading: 'Вес, кг',
  show: ({ weight }) => weight,
  record: ({ isMaxWeightPr }) => isMaxWeightPr && 'максимальный вес',
}
const REPS: Column = { heading: 'Повт.', title: 'Повторения', show: ({ reps }) => reps }
const RPE: Column = { heading: 'RPE', show: (set) => ifRated(set, set.rpe) }
const RIR: Column = { heading: 'RIR', show: (set) => ifRated(set, set.rir) }
const DIFFICULTY: Column = {
  heading: 'Тяжесть',
  show: ({ difficulty }) => formatDone(difficulty, (value) => `${value}/5`),
  word: ({ difficulty }) => DIFFICULTY_LABELS[difficulty ?? 0],
}
const DURATION: Column = {
  heading: 'Время',
  show: ({ durationSeconds }) => formatDone(durationSeconds, formatDuration),
  record: ({ isLongestDurationPr }) => isLongestDurationPr && 'самая длинная серия',
}
const DISTANCE: Column = {
  heading: 'Расст.',
  title: 'Расстояние',
  show: ({ distanceMeters }) => formatDone(distanceMeters, formatDistance),
  record: ({ isLongestDistancePr }) => isLongestDistancePr && 'максимум дистанции',
}
const HEART_RATE: Column = {
  heading: 'Пульс',
  show: ({ avgHr, maxHr }) => (avgHr || maxHr ? formatValueRange(avgHr, maxHr) : null),
}
const HOLD: Column = {
  heading: 'Удержание',
  show: ({ holdSeconds, durationSeconds }) =>
    formatDone(holdSeconds ?? durationSeconds, formatDuration),
  record: ({ isMaxHoldPr }) => isMaxHoldPr && 'максимум удержания',
}
const REPETITIONS: Column = {
  heading: 'Повторения',
  show: ({ reps }) => reps,
  record: ({ isMaxRepsPr }) => isMaxRepsPr && 'максимум повторений',
}

function sumCardio(sets: Sets): string {
  const sum = (key: 'durationSeconds' | 'distanceMeters'): number =>
    sets.reduce((total, set) => total + (set[key] ?? 0), 0)
  const [duration, distance] = [sum('durationSeconds'), sum('distanceMeters')]
  const parts = [
    duration > 0 && `Всего: ${formatDuration(duration)}`,
    distance > 0 && `· ${formatDistance(distance)}`,
  ]
  return parts.filter(Boolean).join(' ')
}

/** What is told of an exercise's sets: its type decides it, and what was entered. */
export function tableOf(exerciseTypeId: ExerciseType, sets: Sets): SetsTable {
  const isUsed = ({ show }: Column) => sets.some((set) => (show(set) ?? null) !== null)
  const effort = (...numbers: Column[]) =>
    isUsed(DIFFICULTY) ? [DIFFICULTY] : numbers.filter(isUsed)

  if (isCardioType(exerciseTypeId)) {
    return {
      caption: 'Результаты кардиоупражнения по подходам',
      columns: [...[DURATION, DISTANCE, HEART_RATE].filter(isUsed), ...effort(RPE)],
      total: sumCardio(sets),
    }
  }
  if (isMobilityType(exerciseTypeId)) {
    return {
      caption: 'Результаты упражнения на мобильность по подходам',
      columns: [isUsed(HOLD) ? HOLD : REPETITIONS, ...effort()],
    }
  }
  return {
    caption: 'Результаты силового упражнения по подходам',
    columns: [WEIGHT, REPS, ...effort(RPE, RIR)],
    total: `Объём: ${formatNumber(sumVolume(sets))}\u00a0кг`,
  }
}
