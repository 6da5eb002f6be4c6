import { computed, reactive, ref, shallowRef, type Ref } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { moveTrainingDay, type Direction } from '@/domain/order'
import type { AssignedProgram, TrainingDay } from '@/domain/program'
import { isFrequencySchedule, toFrequencySchedule, type DaySchedule } from '@/domain/schedule'
import { useConfirmDialog } from '@/ui/confirm'

import { announce } from '../../announce'
import {
  useAddTrainingDay,
  useRemoveTrainingDay,
  useReorderTrainingDays,
  useUpdateTrainingDay,
} from '../../dayMutations'

/** What a trainer does with the days of a client's program. */
export function useDayActions(program: Ref<AssignedProgram>) {
  const { status } = useConnectivity()
  const { confirm } = useConfirmDialog()
  const { mutateAsync: addDay, isPending: isAdding } = useAddTrainingDay()
  const { mutateAsync: removeDay } = useRemoveTrainingDay()
  const { mutateAsync: renameDay } = useUpdateTrainingDay('Не удалось переименовать день')
  const { mutateAsync: rescheduleDay } = useUpdateTrainingDay('Не удалось изменить расписание дня')
  const { mutateAsync: reorderDays, isPending: isMoving } = useReorderTrainingDays()

  const isFrequency = computed(() => isFrequencySchedule(program.value))
  const isOnline = computed(() => status.value === 'online')

  /** From a weekday or a number of sessions a week, whichever the program goes by. */
  const toSchedule = (value: number): DaySchedule =>
    isFrequency.value
      ? { dayOfWeek: null, timesPerWeek: value }
      : { dayOfWeek: value, timesPerWeek: null }

  const ofDay = ({ id }: TrainingDay) => ({ programId: program.value.id, dayId: id })

  /** Gives the new day's id. */
  async function add(name: string, schedule: number): Promise<string | null> {
    const data = { name, ...toSchedule(schedule) }
    const added = addDay({ programId: program.value.id, data })
    return (await announce(added, 'День добавлен')) ? added : null
  }

  /** Tells whether nothing is left to save. */
  async function rename(day: TrainingDay, text: string): Promise<boolean> {
    const name = text.trim()
    if (!name || name === day.name) return true
    const { dayOfWeek, timesPerWeek } = isFrequency.value
      ? toFrequencySchedule(day)
      : { ...day, timesPerWeek: null }
    return announce(renameDay({ ...ofDay(day), data: { name, dayOfWeek, timesPerWeek } }))
  }

  async function reschedule(day: TrainingDay, schedule: number): Promise<void> {
    const data = { name: day.name, ...toSchedule(schedule) }
    await announce(rescheduleDay({ ...ofDay(day), data }), 'Расписание дня обновлено')
  }

  async function remove(day: TrainingDay): Promise<void> {
    const isWanted = await confirm({
      title: 'Удалить тренировочный день?',
      description: `День "${day.name}" и все его упражнения будут удалены.`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (isWanted) await announce(removeDay(ofDay(day)), 'День удалён')
  }

  async function move(day: TrainingDay, direction: Direction): Promise<void> {
    const moved = moveTrainingDay(program.value.trainingDays, day.id, direction)
    if (!moved || isMoving.value || !isOnline.value) return
    const orderedDayIds = moved.map(({ id }) => id)
    await announce(reorderDays({ programId: program.value.id, orderedDayIds }))
  }

  /** Of which day the results were asked for last. */
  const resultsDay = shallowRef<TrainingDay>()
  const areResultsOpen = ref(false)

  function showResults(day: TrainingDay): void {
    resultsDay.value = day
    areResultsOpen.value = true
  }

  return reactive({
    isFrequency,
    isOnline,
    isAdding,
    isMoving,
    add,
    rename,
    reschedule,
    remove,
    move,
    resultsDay,
    areResultsOpen,
    showResults,
  })
}

export type DayActions = ReturnType<typeof useDayActions>
