import { useQueryClient } from '@tanstack/vue-query'
import { ref, shallowRef, type Ref } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { getErrorMessage } from '@/core/errors'
import { isRequestIdentityChangedError } from '@/core/identityChange'
import { invalidate } from '@/core/queryHooks'
import type { ProgramDayEntry } from '@/domain/program'
import type { NewWorkoutResult, SubstitutionSelection } from '@/domain/workout'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import type { ShownResult } from '../dayResults'
import type { WorkoutDraft } from '../drafts/useWorkoutDraft'
import type { WorkoutProps } from '../screen/workoutProps'
import { FINDINGS, tellWhatIsLeft, type Report } from './findings'
import { findRefusal } from './refusals'
import { isLibraryPick, performedTypeOf } from './request'
import { useRemoval } from './useRemoval'
import { useStoredResults } from './useStoredResults'
import { useSubmission } from './useSubmission'

interface Surroundings {
  draft: WorkoutDraft
  results: Readonly<Ref<ReadonlyMap<string, ShownResult>>>
  /** Removes the draft of an exercise once its result is shown. */
  letGo: (entryId: string) => Promise<void>
}

/** Lets a client replace prescribed exercises by any from the library if the program permits it. */
export function useClientAdHoc(workout: WorkoutProps, { draft, results, letGo }: Surroundings) {
  const queryClient = useQueryClient()
  const { status } = useConnectivity()
  const { confirm } = useConfirmDialog()
  const stored = useStoredResults(workout)
  const submit = useSubmission(draft, { stored, letGo }, tellWhatIsLeft)
  const removeResult = useRemoval(stored, (entryId) => {
    draft.closeCorrection(entryId)
    draft.remove(entryId)
  })
  const isByLeave = workout.scope.freeSubstitution === 'by-leave'

  const isOffered = ({ allowedSubstitutions }: ProgramDayEntry): boolean =>
    isByLeave &&
    workout.program.clientAdHocSubstitutionFeatureAvailable === true &&
    workout.program.allowClientAdHocSubstitutions === true &&
    !allowedSubstitutions?.length

  function blockedReasonOf(entryId: string): string | null {
    if (results.value.get(entryId)?.queued) {
      return 'Сначала дождитесь синхронизации сохранённого результата.'
    }
    return status.value === 'online' ? null : 'Свободная замена доступна только онлайн.'
  }

  /** Entered sets are dropped when the new exercise is of another type. */
  function choose(entry: ProgramDayEntry, substitution: SubstitutionSelection | null): void {
    const former = draft.entered(entry.id).substitution
    const isSameType = performedTypeOf(entry, former) === performedTypeOf(entry, substitution)
    draft.operations.retire(entry.id)
    draft.enter(entry.id, { exercise: entry, substitution, ...(!isSameType && { sets: [] }) })
  }

  async function clear(entry: ProgramDayEntry): Promise<void> {
    const isSure =
      performedTypeOf(entry, draft.entered(entry.id).substitution) === entry.exerciseTypeId ||
      (await confirm({
        title: 'Вернуть основное упражнение?',
        description:
          'Тип упражнения изменится. Введённые значения другого типа будут удалены, а назначение тренера восстановлено.',
        confirmText: 'Вернуть основное',
      }))
    if (isSure) choose(entry, null)
  }

  function giveUp(entry: ProgramDayEntry, text: string): Report {
    choose(entry, null)
    invalidate(queryClient, [workout.scope.keys.program(workout.program.id)])
    return { outcome: 'failed', kind: 'warning', text }
  }

  async function record(
    entry: ProgramDayEntry,
    result: NewWorkoutResult,
    pick: SubstitutionSelection,
  ): Promise<Report> {
    if (!isOffered(entry)) {
      return giveUp(entry, 'Свободная замена больше недоступна. Обновите тренировку.')
    }
    const blockedReason = blockedReasonOf(entry.id)
    if (blockedReason) return { outcome: 'failed', kind: 'error', text: blockedReason }
    try {
      return FINDINGS[await submit(result, pick)]
    } catch (error) {
      const refusal = findRefusal(error)
      if (refusal) return giveUp(entry, refusal)
      if (isRequestIdentityChangedError(error)) throw error
      const text = getErrorMessage(error, 'Не удалось записать замену')
      return { outcome: 'failed', kind: 'error', text }
    }
  }

  /** The exercise whose replacement is being chosen in the dialog. */
  const asked = shallowRef<ProgramDayEntry>()
  const isAsking = ref(false)

  return {
    /** Whether the program permits the client to replace this exercise by any other. */
    isOffered,
    /** Why the exercise can't be replaced now, or null. */
    blockedReasonOf,
    operationStateOf(entryId: string): 'submitting' | 'unknown' | null {
      const state = draft.operations.open.value[entryId]?.state
      return state === undefined || state === 'ready' ? null : state
    },
    /** Whether a client picked it from the library: such results are sent directly, not queued. */
    isOwnPick: (selection: SubstitutionSelection | null): selection is SubstitutionSelection =>
      isByLeave && isLibraryPick(selection),
    /** Clients can delete only results of exercises that they picked from the library themselves. */
    canTakeBack: ({ substitutionOrigin }: ShownResult): boolean =>
      isByLeave && substitutionOrigin === 'ClientAdHoc',
    record,

    asked,
    isAsking,
    request(entry: ProgramDayEntry): void {
      const reason = blockedReasonOf(entry.id)
      if (reason) return void toast.error(reason)
      asked.value = entry
      isAsking.value = true
    },
    choose,
    /** Returns to the prescribed exercise. */
    clear,
    /** Deletes the recorded result so that another exercise can be chosen. */
    remove(entry: ProgramDayEntry): void {
      const result = results.value.get(entry.id)
      if (result?.queued) toast.error(blockedReasonOf(entry.id) ?? '')
      else if (result) void removeResult(result)
    },
  }
}
