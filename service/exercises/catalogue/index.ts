/*
 * Builds the base catalogue from text tables, one exercise per line with cells separated by "|".
 * Labels in the text are turned into ids through the label tables, and the result is sorted by
 * name in Russian order. All this happens once, on import.
 */
import {
  EQUIPMENT_TYPE_LABELS,
  EXERCISE_TYPE_LABELS,
  ExerciseType,
  MUSCLE_GROUP_LABELS,
  type SystemExercise,
} from '@/domain/exercise'
import { labelOptions } from '@/domain/labels'

import { idFor } from '../../ids'
import { backExercises } from './back'
import { cardioExercises, mobilityExercises } from './cardioAndMobility'
import { lowerBodyExercises } from './lowerBody'
import { upperBodyExercises } from './upperBody'

/**
 * A misspelt label throws, and since the catalogue is built on import, the program then fails at
 * startup instead of showing a wrong exercise.
 */
function idOf(labels: Readonly<Record<number, string>>, label: string): number {
  const option = labelOptions(labels).find((option) => option.label === label)
  if (!option) throw new Error(`The base catalogue names "${label}", which no label table has`)
  return option.id
}

/**
 * Splitting an empty cell gives one empty name, which the filter removes.
 */
const splitNames = (text: string): string[] => text.split(', ').filter(Boolean)

export function readExercises(table: string, exerciseTypeId: ExerciseType): SystemExercise[] {
  return table
    .trim()
    .split('\n')
    .map((line) => {
      // The order of cells is fixed: name, equipment, muscle groups, aliases, description. Cells
      // left out at the end become empty texts.
      const [name = '', equipment = '', muscles = '', aliases = '', description = ''] = line
        .split('|')
        .map((cell) => cell.trim())
      return {
        id: idFor('system-exercise', name),
        name,
        exerciseTypeId,
        exerciseTypeName: EXERCISE_TYPE_LABELS[exerciseTypeId],
        muscleGroups: splitNames(muscles).map((name) => ({
          id: idOf(MUSCLE_GROUP_LABELS, name),
          name,
        })),
        equipmentTypeId: equipment ? idOf(EQUIPMENT_TYPE_LABELS, equipment) : null,
        equipmentTypeName: equipment || null,
        description,
        aliases: splitNames(aliases),
      }
    })
}

/** The base library of all trainers. It never changes, so it isn't stored in a table. */
export const baseCatalogue: readonly SystemExercise[] = [
  ...readExercises(upperBodyExercises, ExerciseType.Strength),
  ...readExercises(backExercises, ExerciseType.Strength),
  ...readExercises(lowerBodyExercises, ExerciseType.Strength),
  ...readExercises(cardioExercises, ExerciseType.Cardio),
  ...readExercises(mobilityExercises, ExerciseType.Mobility),
].sort((a, b) => a.name.localeCompare(b.name, 'ru'))
