/*
 * Answers a client's request for exercises that could replace a prescribed one. The route finds
 * the planned exercise, `listCandidates` gathers and filters both sources, and paging comes last.
 */
import type { SubstitutionCandidate, SubstitutionCandidatePage } from '@/domain/workout'

import { createRoutes, readQuery } from '../../api/http'
import { takePage } from '../../api/paging'
import { signedInClient } from '../../api/people'
import { baseCatalogue } from '../../exercises/catalogue'
import { describeDetails, exercises, libraryOf } from '../../exercises/library'
import { search } from '../../exercises/routes'
import { matchesSearch, type ExerciseSearch } from '../../exercises/search'
import { findFreeExercise } from '../../workouts/freedom'

/** The trainer's exercises first, then base exercises of which the trainer has no copy. */
function listCandidates(
  trainerId: string,
  prescribedId: string,
  query: ExerciseSearch,
): SubstitutionCandidate[] {
  const library = libraryOf(trainerId)
  // The prescribed exercise is added so that the base exercise it was copied from isn't offered in
  // its place, even if the library list lacks it.
  const known = [exercises.get(prescribedId), ...library]
  const copied = new Set(known.map((exercise) => exercise?.systemExerciseId))
  const own = library
    .filter(({ id }) => id !== prescribedId)
    .map((exercise): SubstitutionCandidate => {
      const { id, name, videoUrl } = exercise
      return { id, source: 'Trainer', name, ...describeDetails(exercise), videoUrl }
    })
  const base = baseCatalogue
    .filter((exercise) => !copied.has(exercise.id) && matchesSearch(exercise, query))
    .map((exercise): SubstitutionCandidate => {
      // The aliases are removed after the search has had the full exercise; the answer doesn't
      // carry them.
      const { aliases: _, ...details } = exercise
      return { ...details, source: 'System', videoUrl: null }
    })
  return [...own.filter((exercise) => matchesSearch(exercise, query)), ...base]
}

export const routes = createRoutes()

routes.get(
  '/my/program/:programId/days/:trainingDayId/exercises/:exerciseEntryId/substitution-candidates',
  (context) => {
    // The trainer comes from the signed-in client, not from the request path.
    const { trainerId } = signedInClient(context)
    const { planned } = findFreeExercise(context, context.req.param())
    const query = readQuery(context, search)
    const matching = listCandidates(trainerId, planned.exerciseId, query)
    // The total counts the matches on all pages, so it is taken from the list before paging.
    const answer: SubstitutionCandidatePage = {
      items: takePage(matching, query),
      totalCount: matching.length,
    }
    return context.json(answer)
  },
)
