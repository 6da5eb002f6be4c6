/*
 * Connects the buttons for an entry's alternatives to the mutations of the surrounding day editor.
 * Deleting and promoting share one course: ask, mark the alternative as leaving, send the request,
 * and unmark it if that fails. After a success the mark stays until the entry's list is replaced,
 * so the alternative doesn't look available again in between.
 */
import { reactive, watch } from 'vue'

import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { AllowedSubstitution, ProgramDayEntry } from '@/domain/program'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'

import { useDayEditorScope } from '../dayEditor/scope'
import { finishEditing } from '../prescription/openPrescriptions'

/** Adding, deleting and promoting alternatives. */
export function useAlternativeActions(entry: () => ProgramDayEntry, dayId: () => string) {
  // Call this during a component's setup: the watcher below then stops together with the
  // component.
  const scope = useDayEditorScope()
  const { confirm } = useConfirmDialog()
  /** Alternatives being deleted, from the confirmation until the list was read again. */
  const leavingIds = reactive(new Set<string>())
  // Reacts to a new list, not to changes within the old one, and clears all marks at once.
  watch(
    () => entry().allowedSubstitutions,
    () => leavingIds.clear(),
  )

  // Reads the getters at the time of the call, so the path follows changed props.
  const toPath = ({ id: substitutionId }: AllowedSubstitution) => ({
    programId: scope.plan.value.id,
    dayId: dayId(),
    entryId: entry().id,
    substitutionId,
  })

  // The result tells the caller whether the save succeeded, so it can keep the fields open after a
  // failure.
  const save = (
    alternative: AllowedSubstitution,
    data: PrescriptionSavePayload,
  ): Promise<boolean> =>
    announce(
      scope.updateAlternative.mutateAsync({ ...toPath(alternative), data }),
      'Предписание альтернативы обновлено',
    )

  async function takeAway(
    alternative: AllowedSubstitution,
    { mutateAsync }: typeof scope.removeAlternative,
    question: Parameters<typeof confirm>[0],
    success: string,
  ): Promise<void> {
    // Taken before the question, so the request concerns the entry that was asked about even if
    // the props change while the dialog is open.
    const path = toPath(alternative)
    if (!(await confirm(question))) return
    leavingIds.add(alternative.id)
    if (!(await announce(mutateAsync(path), success))) leavingIds.delete(alternative.id)
  }

  const remove = (alternative: AllowedSubstitution): Promise<void> =>
    takeAway(
      alternative,
      scope.removeAlternative,
      {
        title: 'Удалить альтернативу?',
        description: `Удалить "${alternative.exerciseName}" из альтернатив для "${entry().exerciseName}"?`,
        confirmText: 'Удалить',
        variant: 'destructive',
      },
      'Альтернатива удалена',
    )

  async function promote(alternative: AllowedSubstitution): Promise<void> {
    // The open fields may belong to one of the two exercises, so they are saved first.
    if (!(await finishEditing())) return
    await takeAway(
      alternative,
      scope.promoteAlternative,
      {
        title: 'Сделать альтернативу основной?',
        description: `"${alternative.exerciseName}" ${scope.alternatives?.promotion}`,
        confirmText: 'Сделать основным',
      },
      'Основное упражнение обновлено',
    )
  }

  return { leavingIds, save, remove, promote }
}
