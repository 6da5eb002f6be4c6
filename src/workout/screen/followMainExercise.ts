import type { ProgramDayEntry } from '@/domain/program'
import type { SubstitutionSelection } from '@/domain/workout'

import { toPerformedExercise } from '../card/effectiveEntry'
import type { KeptExercise } from '../drafts/content'

const REASON = 'Тренер сменил основное упражнение'

/** Names an exercise by the new plan. Null: it is the main one; undefined: the plan doesn't offer it. */
function findInPlan(
  exerciseId: string,
  { originalExerciseId, allowedSubstitutions = [] }: ProgramDayEntry,
): SubstitutionSelection | null | undefined {
  if (exerciseId === originalExerciseId) return null
  const alternative = allowedSubstitutions.find((other) => other.exerciseId === exerciseId)
  return (
    alternative && {
      allowedSubstitutionId: alternative.id,
      substitutionReason: REASON,
      performedExercise: toPerformedExercise(alternative),
    }
  )
}

function chooseAnew(
  chosen: SubstitutionSelection | null,
  formerId: string,
  entry: ProgramDayEntry,
): SubstitutionSelection | null {
  const found = findInPlan(chosen?.performedExercise.exerciseId ?? formerId, entry)
  if (found === null || !chosen) return found ?? null
  // The former main exercise may have taken the id of the alternative that was chosen.
  const { allowedSubstitutionId = chosen.allowedSubstitutionId } = found ?? {}
  return chosen.allowedSubstitutionId ? { ...chosen, allowedSubstitutionId } : chosen
}

/**
 * What was entered for an exercise before the trainer made another one the main exercise of its entry:
 * typed sets stay with the exercise for which they were typed. Undefined if nothing has to change.
 */
export function followMainExercise(
  entered: Readonly<KeptExercise>,
  entry: ProgramDayEntry,
): KeptExercise | undefined {
  const { exercise: former, sets, setAside, substitution, correction } = entered
  const { originalExerciseId: mainId = '' } = entry
  const formerId = former?.originalExerciseId
  if (!formerId || !mainId || formerId === mainId) return undefined

  const isBegun = sets.length > 0 || substitution !== null
  const chosen = isBegun ? chooseAnew(substitution, formerId, entry) : null
  const chosenId = chosen?.performedExercise.exerciseId ?? mainId
  const formerlyChosenId = substitution?.performedExercise.exerciseId ?? ''
  const typed = Object.entries({ ...setAside, [formerlyChosenId]: sets })
    .map(([id, sets]) => [id || formerId, sets] as const)
    .filter(([, sets]) => sets.length > 0)
  const others = typed.filter(([id]) => id !== chosenId)
  return {
    ...entered,
    exercise: entry,
    substitution: chosen,
    sets: [...(new Map(typed).get(chosenId) ?? [])],
    setAside: Object.fromEntries(others.map(([id, sets]) => [id === mainId ? '' : id, sets])),
    typedFor: isBegun && !substitution && !chosen ? former.exerciseName : undefined,
    correction: correction && {
      ...correction,
      substitution: chooseAnew(correction.substitution, formerId, entry),
    },
  }
}
