/*
 * Copies and deletes days of a template while keeping a sensible day selected. A copy is requested
 * once open fields are finished, and is selected when its id arrives. Deletion selects the
 * neighbour in advance and leaves the question and the write to the shared day actions.
 */
import type { Ref } from 'vue'

import { nextSelectedDayAfterRemoval } from '@/domain/order'
import type { ProgramPlan, TrainingDay } from '@/domain/program'
import { toast } from '@/ui/toast'

import { announce } from '../../announce'
import { useDuplicateTemplateDay } from '../../dayMutations'
import { useFinishing } from '../../prescription/openPrescriptions'
import type { DayActions } from './useDayActions'

/** What is done to the selected day of a template. */
export function useTemplateDays(
  plan: Ref<ProgramPlan>,
  actions: DayActions,
  select: (...dayIds: string[]) => void,
) {
  const { mutateAsync: duplicateDay } = useDuplicateTemplateDay()
  const { finishOnce } = useFinishing()

  async function duplicate({ id: dayId }: TrainingDay): Promise<void> {
    if (!(await finishOnce())) return
    // The promise is kept, so that `announce` can report its outcome and the id can be read from
    // it afterwards.
    const copyId = duplicateDay({ programId: plan.value.id, dayId })
    if (await announce(copyId, 'День продублирован')) select(await copyId)
  }

  async function remove(day: TrainingDay): Promise<void> {
    // Null means that no other day would be left to select.
    const nextId = nextSelectedDayAfterRemoval(plan.value.trainingDays, day.id)
    if (nextId === null) {
      toast.error('Нельзя удалить единственный тренировочный день')
      return
    }
    select(day.id, nextId) // the day comes back if it can't be deleted
    await actions.remove(day)
  }

  return { duplicate, remove }
}
