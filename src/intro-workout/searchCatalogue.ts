/*
 * Filters the trainer's exercises and the base library by the same conditions and returns them as
 * titled sections, the trainer's first. Each result keeps the picked exercise together with its
 * source, so that a choice can be passed on without another lookup.
 */
import type { PickedExercise } from '@/client-drafts/records'
import { ExerciseType, type Exercise, type SystemExercise } from '@/domain/exercise'
import type { ExerciseCatalogIntro } from '@/exercises/catalogue'
import { muscleGroupIdsForRegion, type MuscleRegion } from '@/exercises/regions'
import { containsWords } from '@/exercises/search'

interface CatalogueSearch {
  type: ExerciseType
  region: MuscleRegion | undefined
  text: string
}

interface FoundExercise {
  id: string
  name: string
  picked: PickedExercise
}

interface FoundExercises {
  title: string
  exercises: FoundExercise[]
}

const toFound = (picked: PickedExercise): FoundExercise => {
  const { id, name } = picked.exercise
  return { id, name, picked }
}

function createFilter({ type, region, text }: CatalogueSearch) {
  // Worked out once per search, not per exercise. Without group ids the region condition lets
  // everything pass.
  const groupIds = muscleGroupIdsForRegion(region)
  // All three conditions must hold. A missing type counts as strength, one shared muscle group is
  // enough for the region, and the text may match the name or a group's name.
  return ({ name, exerciseTypeId, muscleGroups }: Exercise | SystemExercise): boolean =>
    (exerciseTypeId ?? ExerciseType.Strength) === type &&
    (!groupIds || muscleGroups.some(({ id }) => groupIds.includes(id))) &&
    containsWords([name, ...muscleGroups.map((group) => group.name)], text)
}

/** A trainer's own copy of a base exercise replaces the base exercise in the results. */
export function searchCatalogue(
  { trainerExercises, systemExercises }: ExerciseCatalogIntro,
  search: CatalogueSearch,
): FoundExercises[] {
  const isFound = createFilter(search)
  // Taken from all the trainer's exercises, before filtering: a copy hides its base exercise even
  // when the copy itself doesn't match the search.
  const copiedIds = new Set(trainerExercises.map(({ systemExerciseId }) => systemExerciseId))
  const own = trainerExercises.filter(isFound)
  const base = systemExercises.filter(
    (exercise) => !copiedIds.has(exercise.id) && isFound(exercise),
  )
  // Sections without results are dropped, so a search that finds nothing returns an empty array.
  return [
    {
      title: 'Тренерские',
      exercises: own.map((exercise) => toFound({ source: 'trainer', exercise })),
    },
    {
      title: 'Базовая библиотека',
      exercises: base.map((exercise) => toFound({ source: 'system', exercise })),
    },
  ].filter(({ exercises }) => exercises.length > 0)
}
