/*
 * Builds the cache keys for programs, exercises, workouts and the answers derived from them.
 * Details lie under the path of their list, so invalidating the list reaches them too; likewise
 * `effectivePreviousResults.program(id)` reaches each entry of that program. The first element
 * also decides in `queryPersistence.ts` whether an answer is stored on the device: `programs` and
 * `workouts` are, `exercises` is not.
 */
import {
  client,
  clientToday,
  filters,
  given,
  group,
  id,
  key,
  nothing,
  page,
  trainingDate,
  trainingDay,
} from './build'

/**
 * Null, undefined and empty filters end in the same key: '' for the term and [] for the muscle
 * groups.
 */
interface SubstitutionFilters {
  searchTerm?: string | null
  muscleGroupIds?: readonly number[] | null
}

/** Searches that differ only in blanks or in the order of muscle groups share one answer. */
const normalize = (filters: SubstitutionFilters): SubstitutionFilters => ({
  ...filters,
  searchTerm: filters.searchTerm?.trim() ?? '',
  muscleGroupIds: [...new Set(filters.muscleGroupIds)].sort((a, b) => a - b),
})

/**
 * Shared by two groups with different first elements, so invalidating `exercises` leaves
 * `system-exercises` alone. Within a group, `list` doesn't reach `complete-list`.
 */
const exerciseLists = { list: filters, completeList: filters, detail: id }

export const trainingKeys = {
  programs: {
    ...group(['programs'], {
      list: filters,
      templates: nothing,
      assigned: client,
      archive: filters,
      active: page,
      drafts: page,
      imports: client,
      importSession: id,
    }),
    templateDetail: key(['programs', 'templates'], id),
    assignedDetail: key(['programs', 'assigned', 'detail'], id),
    importAiState: key(['programs', 'import-ai', 'state'], nothing),
  },
  exercises: group(['exercises'], exerciseLists),
  systemExercises: group(['system-exercises'], exerciseLists),
  exerciseCatalog: group(['exercise-catalog'], { intro: nothing }),
  clientSubstitutionCandidates: {
    // Other filters, such as the page, pass through `normalize` unchanged and keep their answers
    // apart. The result serves as a key only; the caller's filters aren't modified.
    list: <Filters extends SubstitutionFilters>(
      programId: string,
      dayId: string,
      entryId: string,
      filters: Filters,
    ) => ['client-substitution-candidates', programId, dayId, entryId, normalize(filters)],
  },
  effectivePreviousResults: {
    program: key(['effective-previous-result'], id),
    entry: key(
      ['effective-previous-result'],
      (
        programId: string,
        scopeKey: string,
        beforeDate: string,
        exerciseEntryId: string,
        effectiveExerciseId: string,
      ) => [programId, scopeKey, beforeDate, exerciseEntryId, effectiveExerciseId],
    ),
  },
  workouts: {
    ...group(['workouts'], {
      results: trainingDay,
      daySummary: trainingDate,
      dayDates: trainingDay,
      clientSummary: clientToday,
    }),
    daySummaryPrefix: key(['workouts', 'day-summary'], trainingDay),
  },
  workoutFeed: {
    all: key(['workout-feed'], nothing),
    data: key(['workout-feed'], (days: number, queryScope?: string | null) => [
      days,
      ...given(queryScope),
    ]),
  },
  workoutLaunch: { data: key(['workout-launch'], nothing) },
  workoutLaunchAvatars: {
    // Copied first, because `sort` works in place. Duplicates stay, so ['a', 'a'] and ['a'] are
    // two entries.
    data: (clientIds: readonly string[]) => ['workout-launch-avatars', [...clientIds].sort()],
  },
}
