/*
 * Chooses the columns of the table that shows an exercise's planned sets. `prescriptionTable`
 * plans the sets once, picks a builder by exercise type and hands it the entry, those sets and the
 * caller's choice. Each builder returns columns whose `show` turns one set into a cell's text or
 * number. Blank columns keep the tables of different exercises aligned, so their widths have to
 * match those of the filled ones.
 */
import { ExerciseType, isBodyweightEquipment, rowOfType } from '@/domain/exercise'
import { hasAnyWeight, planSets, type PlannedSet } from '@/domain/prescription'
import {
  formatDistance,
  formatDuration,
  formatRepsRange,
  formatRest,
  formatValueRange,
} from '@/domain/prescriptionFormats'
import type { ProgramDayEntry } from '@/domain/program'

export interface Column {
  /** Empty for a column that only reserves its width, so that the numbers of all exercises line up. */
  heading: string
  width?: string
  /** The field that opens when the number is pressed. */
  target?: keyof PlannedSet
  show: (set: PlannedSet) => string | number
}

export interface ColumnChoice {
  showRpeCol: boolean
  showRirCol: boolean
  hasLoads: boolean
}

export const OWN_WEIGHT = 'Свой вес'

/** Narrower on small phones. */
const WIDE = 'w-18 max-[380px]:w-14 max-[340px]:w-12'
const WEIGHT = 'w-18 max-[380px]:w-16 max-[340px]:w-14' // wide enough for "Свой вес"
const NARROW = 'w-11 max-[380px]:w-8 max-[340px]:w-7'
/**
 * Keeps the width of a hidden effort column, but gives it up on small phones.
 */
const UNUSED = 'w-11 max-[380px]:w-0'

const blank = (width: string): Column => ({ heading: '', width, show: () => '' })

const REST: Column = {
  heading: 'Отдых',
  width: WIDE,
  target: 'restSeconds',
  show: ({ restSeconds }) => formatRest(restSeconds),
}

/** The columns of an exercise type. */
type ListColumns = (
  entry: ProgramDayEntry,
  sets: readonly PlannedSet[],
  choice: ColumnChoice,
) => Column[]

const strengthColumns: ListColumns = (entry, _, choice) => {
  const repetitions: Column = {
    heading: 'Повт.',
    target: 'repsMin',
    show: ({ repsMin, repsMax }) => formatRepsRange(repsMin, repsMax),
  }
  // Without loads only two columns remain, whatever the RPE and RIR choices are.
  if (!choice.hasLoads) return [repetitions, REST]
  const noWeight = isBodyweightEquipment(entry.equipmentTypeId) ? OWN_WEIGHT : '--'
  // Five columns in the same order as for mobility, so hidden ones become blanks rather than being
  // left out.
  return [
    repetitions,
    hasAnyWeight(entry)
      ? {
          heading: 'Вес',
          width: WEIGHT,
          target: 'weight',
          // Only a missing weight falls back to the text; a weight of 0 is shown as 0.
          show: ({ weight }) => weight ?? noWeight,
        }
      : { ...blank(WEIGHT), target: 'weight' },
    choice.showRpeCol
      ? { heading: 'RPE', width: NARROW, target: 'rpe', show: ({ rpe }) => rpe ?? '--' }
      : blank(UNUSED),
    choice.showRirCol
      ? { heading: 'RIR', width: NARROW, target: 'rir', show: ({ rir }) => rir ?? '--' }
      : blank(UNUSED),
    REST,
  ]
}

const cardioColumns: ListColumns = (_, sets, { hasLoads }) => {
  const hasDistance = sets.some(({ distanceMeters }) => distanceMeters !== null)
  // One bound is enough: with no minimum and a maximum of 150, `??` yields 150 and the set counts.
  const hasHeartRate = sets.some((set) => (set.targetHrMin ?? set.targetHrMax) !== null)
  const columns: (Column | false)[] = [
    {
      heading: 'Время',
      target: 'durationSeconds',
      show: ({ durationSeconds }) => formatDuration(durationSeconds),
    },
    hasDistance && {
      heading: 'Расст.',
      width: WIDE,
      target: 'distanceMeters',
      show: ({ distanceMeters }) => formatDistance(distanceMeters),
    },
    hasHeartRate &&
      hasLoads && {
        heading: 'Пульс',
        width: 'w-22',
        target: 'targetHrMin',
        show: ({ targetHrMin, targetHrMax }) => formatValueRange(targetHrMin, targetHrMax),
      },
    sets.length > 1 && REST,
  ]
  // Conditions that failed left false in the list; only real columns may reach the table.
  return columns.filter((column) => column !== false)
}

const mobilityColumns: ListColumns = (entry, sets, { showRpeCol, showRirCol }) => {
  // The entry's prescription decides for the whole table, so single sets can't mix holds and
  // repetitions.
  const isHeld = entry.prescription.holdSeconds !== null
  const value: Column = isHeld
    ? {
        heading: 'Удержание',
        target: 'holdSeconds',
        show: ({ holdSeconds }) => formatDuration(holdSeconds),
      }
    : {
        heading: 'Повт.',
        target: 'repsMin',
        show: ({ repsMin, repsMax }) => `${repsMin ?? ''}-${repsMax ?? ''}`,
      }
  // Efforts are blank here even when chosen; the choice only sets how much width is reserved.
  const efforts = [showRpeCol, showRirCol].map((isShown) => blank(isShown ? NARROW : UNUSED))
  return [value, blank(WEIGHT), ...efforts, sets.length > 1 ? REST : blank(WIDE)]
}

const COLUMNS: Readonly<Record<ExerciseType, ListColumns>> = {
  [ExerciseType.Strength]: strengthColumns,
  [ExerciseType.Cardio]: cardioColumns,
  [ExerciseType.Mobility]: mobilityColumns,
}

export function prescriptionTable(entry: ProgramDayEntry, choice: ColumnChoice) {
  const sets = planSets(entry)
  return { sets, columns: rowOfType(COLUMNS, entry.exerciseTypeId)(entry, sets, choice) }
}
