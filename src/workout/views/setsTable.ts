/*
 * Turns the recorded sets of an exercise into a description of a table: caption, columns and
 * sometimes a total. The exercise type selects a builder, which picks from the shared column
 * definitions below those that fit the sets. Columns hold no state; they are functions that read
 * one set at a time. The same function fills a cell and decides whether an optional column appears
 * at all, so changing what it returns for a missing value also changes the layout.
 */
import { formatNumber } from '@/core/format'
import { ExerciseType, rowOfType } from '@/domain/exercise'
import { formatDistance, formatDuration, formatValueRange } from '@/domain/prescriptionFormats'
import { sumVolume } from '@/domain/volume'
import { DIFFICULTY_LABELS, SetFeedbackMode, type RecordedSet } from '@/domain/workout'

type Sets = readonly RecordedSet[]
/**
 * Null and undefined mean that there is no value; zero is a value of its own.
 */
type Value = string | number | null | undefined

interface Column {
  heading: string
  /** The full text of an abbreviated heading. */
  title?: string
  /** The cell's value; empty for a set without one. */
  show: (set: RecordedSet) => Value
  /** The name of the personal record that the value set, if any. */
  record?: (set: RecordedSet) => string | false | undefined
  /** A word for the value, shown beside the number. */
  word?: (set: RecordedSet) => string | undefined
}

export interface SetsTable {
  caption: string
  columns: Column[]
  /** The total of all sets. */
  total?: string
}

/** Treats zero like a missing value. */
const formatDone = (amount: number | null, format: (amount: number) => string): Value =>
  amount ? format(amount) : null

/** Empty for sets rated on the simple scale, which replaces RPE and RIR. */
const ifRated = ({ feedbackModeId }: RecordedSet, value: Value): Value =>
  feedbackModeId === SetFeedbackMode.Simple ? null : value

const WEIGHT: Column = {
  heading: 'Вес, кг',
  // Passed on unformatted, so a weight of 0 is shown as 0 and not as missing.
  show: ({ weight }) => weight,
  record: ({ isMaxWeightPr }) => isMaxWeightPr && 'максимальный вес',
}
const REPS: Column = { heading: 'Повт.', title: 'Повторения', show: ({ reps }) => reps }
/**
 * A set on the simple scale gives no value here even if it holds an RPE, so such sets alone do not
 * bring up the column.
 */
const RPE: Column = { heading: 'RPE', show: (set) => ifRated(set, set.rpe) }
const RIR: Column = { heading: 'RIR', show: (set) => ifRated(set, set.rir) }
const DIFFICULTY: Column = {
  heading: 'Тяжесть',
  // A difficulty of 3 becomes "3/5"; zero and null leave the cell empty.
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
  // One of the two rates is enough to fill the cell; 120 and 150 give "120-150".
  show: ({ avgHr, maxHr }) => (avgHr || maxHr ? formatValueRange(avgHr, maxHr) : null),
}
const HOLD: Column = {
  heading: 'Удержание',
  // The duration stands in only when the hold is null or undefined. A hold of 0 is not replaced by
  // it and shows as missing.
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
  // A missing measure adds nothing, so sets with different measures can be summed together: 3725 s
  // in one set and 2500 m in another give both totals.
  const sum = (key: 'durationSeconds' | 'distanceMeters'): number =>
    sets.reduce((total, set) => total + (set[key] ?? 0), 0)
  const [duration, distance] = [sum('durationSeconds'), sum('distanceMeters')]
  const parts = [
    duration > 0 && `Всего: ${formatDuration(duration)}`,
    distance > 0 && `· ${formatDistance(distance)}`,
  ]
  // Parts with a sum of zero are false and drop out; if nothing was measured, the result is an
  // empty string.
  return parts.filter(Boolean).join(' ')
}

/**
 * Takes the sets first, so that the result can be handed directly to filter. Zero counts as used:
 * a single RIR of 0 is enough to show that column.
 */
const isUsedIn =
  (sets: Sets) =>
  ({ show }: Column): boolean =>
    sets.some((set) => (show(set) ?? null) !== null)

/**
 * One set with a difficulty decides for the whole table, and the number columns are then left out
 * for the other sets too. Without numbers given, the result is the difficulty column or nothing.
 */
const effortOf = (sets: Sets, ...numbers: Column[]): Column[] =>
  isUsedIn(sets)(DIFFICULTY) ? [DIFFICULTY] : numbers.filter(isUsedIn(sets))

const TABLES: Readonly<Record<ExerciseType, (sets: Sets) => SetsTable>> = {
  // Weight and repetitions are present even when no set has them; only the effort columns depend
  // on the sets.
  [ExerciseType.Strength]: (sets) => ({
    caption: 'Результаты силового упражнения по подходам',
    columns: [WEIGHT, REPS, ...effortOf(sets, RPE, RIR)],
    total: `Объём: ${formatNumber(sumVolume(sets))}\u00a0кг`,
  }),
  // The measures keep this order however they were entered, and a column without any value is
  // dropped.
  [ExerciseType.Cardio]: (sets) => ({
    caption: 'Результаты кардиоупражнения по подходам',
    columns: [...[DURATION, DISTANCE, HEART_RATE].filter(isUsedIn(sets)), ...effortOf(sets, RPE)],
    total: sumCardio(sets),
  }),
  // A single set with a hold switches the table to holds, and a set that has only repetitions then
  // shows an empty cell. This type has no total.
  [ExerciseType.Mobility]: (sets) => ({
    caption: 'Результаты упражнения на мобильность по подходам',
    columns: [isUsedIn(sets)(HOLD) ? HOLD : REPETITIONS, ...effortOf(sets)],
  }),
}

/** The table for an exercise type. Optional columns are included only when a set has a value. */
export const tableOf = (exerciseTypeId: ExerciseType, sets: Sets): SetsTable =>
  rowOfType(TABLES, exerciseTypeId)(sets)
