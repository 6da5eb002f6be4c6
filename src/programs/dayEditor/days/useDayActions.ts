/*
 * Turns a trainer's changes to the days of a plan into writes, and hands them out with their
 * pending flags as one reactive object. Added and copied days share a last step, which shows the
 * new day if the trainer is still waiting for it. A schedule travels as a single number and is
 * split into weekday or frequency fields just before it is sent. Outcomes go through `announce`,
 * whose boolean tells callers such as the name field whether to stay open.
 */
import { computed, reactive } from 'vue'

import { useConnectivity } from '@/core/connectivity'
import { compareByOrderThenId, moveTrainingDay, type Direction } from '@/domain/order'
import type { TrainingDay } from '@/domain/program'
import { defaultWeekdayForDay, type DaySchedule } from '@/domain/schedule'
import { findLengthFault } from '@/domain/textLimits'
import { announce } from '@/ui/announce'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import {
  useAddTrainingDay,
  useDuplicateTrainingDay,
  useRemoveTrainingDay,
  useReorderTrainingDays,
  useUpdateTrainingDay,
} from '../../dayMutations'
import { saveEditing, watchOpenings } from '../../prescription/openPrescriptions'
import type { EditedPlan } from '../scope'

export const LONGEST_DAY_NAME = 200

/** Adding, renaming, scheduling, copying and deleting days. */
export function useDayActions(scope: EditedPlan, show: (dayId: string) => Promise<void>) {
  const { plan, isFrequency, rescheduling } = scope
  const { status } = useConnectivity()
  const { confirm } = useConfirmDialog()
  const { mutateAsync: addDay, isPending: isAdding } = useAddTrainingDay(scope)
  const { mutateAsync: duplicateDay } = useDuplicateTrainingDay(scope)
  /** Days that are being copied. */
  const copiedIds = reactive(new Set<string>())
  const { mutateAsync: removeDay } = useRemoveTrainingDay(scope)
  const { mutateAsync: renameDay } = useUpdateTrainingDay(scope, 'Не удалось переименовать день')
  const { mutateAsync: rescheduleDay } = useUpdateTrainingDay(scope, rescheduling.failure)
  const { mutateAsync: reorderDays, isPending: isMoving } = useReorderTrainingDays(scope)

  const isOnline = computed(() => status.value === 'online')

  /** `value` is a weekday or a number of sessions a week, by the plan's schedule mode. */
  const toSchedule = (value: number): DaySchedule =>
    isFrequency.value
      ? { dayOfWeek: null, timesPerWeek: value }
      : { dayOfWeek: value, timesPerWeek: null }

  /** The proposed name and schedule of the next day. */
  function proposeDay() {
    // A plan with three days proposes "День 4", with the default weekday for position 4, or one
    // session a week in frequency mode.
    const position = plan.value.trainingDays.length + 1
    const schedule = isFrequency.value ? 1 : defaultWeekdayForDay(position)
    return { name: `День ${position}`, schedule }
  }

  /** Opens a new day as soon as it is there, unless the trainer has gone on with the present one. */
  async function openNew(
    creation: Promise<string | void>,
    success: string,
    isWaiting: () => boolean,
  ): Promise<boolean> {
    if (!(await announce(creation, success))) return false
    // A creation that resolves without an id falls back to the last day in order, so the plan must
    // hold the new day by then.
    const lastDay = plan.value.trainingDays.toSorted(compareByOrderThenId).at(-1)
    const dayId = (await creation) ?? lastDay?.id
    // Not awaited, so the result tells about the creation and not about the switch to the day.
    if (dayId && isWaiting()) void show(dayId)
    return true
  }

  /** False if the service has refused the day. */
  function add({ name, schedule }: ReturnType<typeof proposeDay>): Promise<boolean> {
    // Taken before the request, so that whatever the trainer opens meanwhile counts. Saving open
    // fields isn't awaited here, as a new day doesn't depend on them.
    const isWaiting = watchOpenings()
    void saveEditing()
    const data = { name, ...toSchedule(schedule) }
    return openNew(addDay({ programId: plan.value.id, data }), 'День добавлен', isWaiting)
  }

  const ofDay = ({ id }: TrainingDay) => ({ programId: plan.value.id, dayId: id })

  /** False if the name is too long, or the service has refused it. */
  async function rename(dayId: string, text: string): Promise<boolean> {
    const day = plan.value.trainingDays.find(({ id }) => id === dayId)
    const name = text.trim()
    // True also means that nothing had to be written: " Ноги " for a day called "Ноги" is trimmed
    // to the same name, and the field may close.
    if (!day || !name || name === day.name) return true
    const fault = findLengthFault(name, LONGEST_DAY_NAME)
    if (fault) {
      toast.error(fault)
      return false
    }
    return announce(renameDay({ ...ofDay(day), data: { name } }))
  }

  async function reschedule(day: TrainingDay, schedule: number): Promise<void> {
    const data = toSchedule(schedule)
    await announce(rescheduleDay({ ...ofDay(day), data }), rescheduling.success)
  }

  async function duplicate(day: TrainingDay): Promise<void> {
    // A second request for the same day is dropped while its copy is being made; other days can be
    // copied meanwhile.
    if (copiedIds.has(day.id)) return
    copiedIds.add(day.id)
    const isWaiting = watchOpenings()
    // The copy is requested only after typed values are saved, or it could lack them. If saving
    // yields false, no copy is made.
    if (await saveEditing()) {
      await openNew(duplicateDay(ofDay(day)), 'День продублирован', isWaiting)
    }
    copiedIds.delete(day.id)
  }

  async function remove(day: TrainingDay): Promise<void> {
    // Checked before the question, so that the trainer isn't asked to confirm a deletion that is
    // then refused.
    if (scope.needsDay && plan.value.trainingDays.length <= 1) {
      toast.error('Нельзя удалить единственный тренировочный день')
      return
    }
    const isWanted = await confirm({
      title: 'Удалить тренировочный день?',
      description: `День "${day.name}" и все его упражнения будут удалены.`,
      confirmText: 'Удалить',
      variant: 'destructive',
    })
    if (isWanted) await announce(removeDay(ofDay(day)), 'День удалён')
  }

  async function move(day: TrainingDay, direction: Direction): Promise<void> {
    const moved = moveTrainingDay(plan.value.trainingDays, day.id, direction)
    // One move at a time: each sends the full list of day ids, worked out from the plan as it
    // stands.
    if (!moved || isMoving.value || !isOnline.value) return
    const orderedDayIds = moved.map(({ id }) => id)
    await announce(reorderDays({ programId: plan.value.id, orderedDayIds }))
  }

  // `reactive` unwraps the refs, so callers read `isMoving` or `isOnline` as plain booleans.
  return reactive({
    isFrequency,
    isOnline,
    isMoving,
    proposeDay,
    add,
    isAdding,
    rename,
    reschedule,
    duplicate,
    isCopying: ({ id }: TrainingDay): boolean => copiedIds.has(id),
    remove,
    move,
  })
}

export type DayActions = ReturnType<typeof useDayActions>
