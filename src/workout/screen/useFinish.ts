import { ref } from 'vue'

import { getErrorMessage } from '@/core/errors'
import { useWrite } from '@/core/queryHooks'
import { countExercises } from '@/domain/exercise'
import type { ProgramDayEntry } from '@/domain/program'
import { toast } from '@/ui/toast'

import { toEffectiveEntry } from '../card/effectiveEntry'
import { prefillSets } from '../card/prefill'
import type { RecordingActions } from './useRecordingActions'
import { hasWork, type Workout } from './useWorkout'

/** Ends a workout: records what is entered and not recorded yet, then sums up. */
export function useFinish(workout: Workout, { record }: RecordingActions) {
  const { exercises, draft, stateOf, previousResults, deloadReasonId, hasRecordedHere } = workout
  const isFinished = ref(false)

  /** What was put off, or noted and not done, only the athlete can decide. */
  function isDecided(idle: readonly ProgramDayEntry[]): boolean {
    const { deferredEntryIds } = draft.plan.value
    const deferred = idle.filter(({ id }) => deferredEntryIds.includes(id))
    const noted = idle.find(({ id }) => draft.entered(id).note !== '')
    if (deferred.length > 0) {
      toast.warning(
        `Осталось отложенных упражнений: ${deferred.length}. Запишите или пропустите их.`,
      )
    } else if (noted) {
      toast.warning(`Заметка к "${noted.exerciseName}" не отправлена. Запишите или пропустите его.`)
    }
    return deferred.length === 0 && !noted
  }

  function isExplained(entered: readonly ProgramDayEntry[]): boolean {
    const unexplained = entered.find(
      ({ id }) => draft.entered(id).substitution?.substitutionReason === '',
    )
    if (unexplained) toast.error(`Укажите причину замены для "${unexplained.exerciseName}"`)
    return !unexplained
  }

  /** An exercise of which there is only a video has the sets that stand in its card. */
  function recordEntered(entry: ProgramDayEntry): Promise<void> {
    const entered = draft.entered(entry.id)
    const { sets, substitution } = entered
    const shownSets = () =>
      prefillSets({
        entry: toEffectiveEntry(entry, substitution?.performedExercise),
        previous: previousResults.value.get(entry.id) ?? null,
        isDeload: deloadReasonId.value !== null,
      })
    return record(entry, { ...entered, sets: sets.length > 0 ? sets : shownSets() })
  }

  const finish = useWrite(async () => {
    const open = exercises.value.filter(({ id }) => stateOf(id) === 'open')
    const entered = open.filter(({ id }) => hasWork(draft.entered(id)))
    const idle = open.filter((entry) => !entered.includes(entry))
    if (!isDecided(idle) || !isExplained(entered)) return
    const outcomes = await Promise.allSettled(entered.map(recordEntered))
    const failures = outcomes.filter((outcome) => outcome.status === 'rejected')
    const recordedCount = outcomes.length - failures.length
    if (recordedCount > 0) toast.success(`Записано ${countExercises(recordedCount)}`)
    const [failure] = failures
    if (failure) {
      toast.error(getErrorMessage(failure.reason, 'Не удалось записать часть упражнений'))
      toast.warning('Неотправленные упражнения остались в черновике')
      return
    }
    isFinished.value = true
    hasRecordedHere.value = false
    draft.clear()
  })

  return { isFinished, finish }
}
