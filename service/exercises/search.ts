/*
 * Decides whether an exercise fits a search by words, muscle groups, equipment and type. All given
 * criteria must hold, and one left out restricts nothing. It works on any object of the right
 * shape, so library and catalogue exercises share it.
 */
import type { ExerciseType } from '@/domain/exercise'

interface Searchable {
  name: string
  aliases?: string[]
  exerciseTypeId: ExerciseType | null
  equipmentTypeId: number | null
  muscleGroups: { id: number }[]
}

export interface ExerciseSearch {
  searchTerm?: string
  /** Matches exercises with any of these muscle groups. */
  muscleGroupIds?: readonly number[]
  equipmentTypeId?: number
  exerciseTypeId?: number
}

/**
 * Makes "Жим лёжа" and "жим лежа" equal, since "ё" is often typed as "е".
 */
export const plain = (text: string): string => text.toLocaleLowerCase('ru').replaceAll('ё', 'е')

/** Whether every word of the search stands somewhere in the text. */
export function containsWords(text: string, searchTerm: string): boolean {
  // Order doesn't matter and parts of words suffice: "леж жим" finds "Жим лёжа". An empty search
  // matches everything, because every text includes the empty word.
  const searched = plain(text)
  return plain(searchTerm)
    .split(/\s+/)
    .every((word) => searched.includes(word))
}

export function matchesSearch(exercise: Searchable, search: ExerciseSearch): boolean {
  const names = [exercise.name, ...(exercise.aliases ?? [])].join(' ')
  const { muscleGroupIds = [], equipmentTypeId, exerciseTypeId } = search
  return (
    containsWords(names, search.searchTerm ?? '') &&
    (muscleGroupIds.length === 0 ||
      exercise.muscleGroups.some((group) => muscleGroupIds.includes(group.id))) &&
    (equipmentTypeId === undefined || exercise.equipmentTypeId === equipmentTypeId) &&
    (exerciseTypeId === undefined || exercise.exerciseTypeId === exerciseTypeId)
  )
}
