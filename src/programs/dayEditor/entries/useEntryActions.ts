/*
 * Carries out changes to the exercises of one day through the mutations of the editor's scope. The
 * day is a getter, read anew when an action starts. Deleting and saving first wait for the id
 * under which a new exercise can be addressed, and give up if there is none. Except for
 * reordering, writes report through `announce`.
 */
import { reactive } from 'vue'

import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { ProgramDayEntry, TrainingDay } from '@/domain/program'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'

import { useDayEditorScope } from '../scope'
import { supersetRemovalMessage } from './exerciseBlocks'

/** Moving, copying and deleting exercises. */
export function useEntryActions(day: () => TrainingDay) {
  const scope = useDayEditorScope()
  const { confirm } = useConfirmDialog()
  /** Exercises being deleted, from the confirmation until they are gone. */
  const deletedIds = reactive(new Set<string>())

  const ofDay = () => ({ programId: scope.plan.value.id, dayId: day().id })

  const reorder = (orderedEntryIds: string[]): void =>
    scope.reorderExercises.mutate({ ...ofDay(), orderedEntryIds })

  async function deleteEntry({ id, exerciseName }: ProgramDayEntry): Promise<void> {
    // Read before the question, so that the deletion keeps to this day even if another one is
    // shown by the time of the answer.
    const place = ofDay()
    const isWanted = await confirm({
      title: 'Удалить упражнение?',
      description: `Удалить "${exerciseName}" из тренировочного дня?`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (!isWanted) return
    deletedIds.add(id)
    // The wait may yield another id than the one on the card, so both are marked as being deleted.
    const entryId = await scope.newEntries.waitForId(id)
    if (!entryId) return void deletedIds.delete(id)
    deletedIds.add(entryId)
    const removal = scope.removeExercise.mutateAsync({ ...place, entryId })
    // After a success the id stays marked, which covers the time until the exercise leaves the
    // day; a failure frees it for another try.
    if (!(await announce(removal, 'Упражнение удалено'))) deletedIds.delete(entryId)
  }

  async function savePrescription(
    { id, note }: ProgramDayEntry,
    data: PrescriptionSavePayload,
    typedNote: string,
  ): Promise<boolean> {
    const isNoteChanged = scope.notes === 'with-sets' && typedNote !== (note ?? '')
    // An undefined note means unchanged, null means cleared: with "медленно" stored, an emptied
    // field sends null and the same text sends undefined. The day is also fixed here, before the
    // wait.
    const written = { ...ofDay(), data, note: isNoteChanged ? typedNote || null : undefined }
    const entryId = await scope.newEntries.waitForId(id)
    if (!entryId) return false
    // The callback gets its own `entryId`, which shadows the outer one and is the id written to.
    const saving = scope.newEntries.saveFigures({ ...written, entryId }, (entryId) =>
      scope.updatePrescription.mutateAsync({ ...written, entryId }),
    )
    return announce(saving, 'Параметры обновлены')
  }

  const createSuperset = (entryIds: string[], success: string): Promise<boolean> =>
    announce(scope.createGroup.mutateAsync({ ...ofDay(), data: { entryIds } }), success)

  const dissolveSuperset = (groupId: string): Promise<boolean> =>
    announce(scope.dissolveGroup.mutateAsync({ ...ofDay(), groupId }), 'Суперсет разбит')

  async function leaveSuperset(entry: ProgramDayEntry): Promise<void> {
    const { id, exerciseGroupId: groupId } = entry
    if (groupId === null) return
    // Worked out before the write, while the day still counts the leaving exercise: of three
    // members two remain grouped, of two the superset breaks up.
    const success = supersetRemovalMessage(day().exercises, entry)
    await announce(scope.removeFromGroup.mutateAsync({ ...ofDay(), entryId: id, groupId }), success)
  }

  return reactive({
    reorder,
    deletedIds,
    deleteEntry,
    savePrescription,
    createSuperset,
    isGrouping: scope.createGroup.isPending,
    dissolveSuperset,
    isDissolving: scope.dissolveGroup.isPending,
    leaveSuperset,
    isLeaving: scope.removeFromGroup.isPending,
  })
}

export type EntryActions = ReturnType<typeof useEntryActions>
