/*
 * Starts or ends the deload of one workout on the server, then notes the outcome in its draft.
 * Both directions go through the same follow-up, and the draft stays as it was unless the write
 * succeeds while the page is still open.
 */
import { computed } from 'vue'

import type { DeloadReason } from '@/domain/workout'
import { announce } from '@/ui/announce'
import { useIsHere } from '@/ui/useIsHere'

import { useDeload } from '../storedChanges'
import type { Workout } from './useWorkout'
import type { WorkoutProps } from './workoutProps'

/** Turns a workout's deload on and off. Needs a connection, as the other person is notified at once. */
export function useDeloadSwitch(workout: WorkoutProps, { draft }: Workout) {
  const { start, end } = useDeload(workout.scope)
  const isHere = useIsHere()
  const isSwitching = computed(() => start.isPending.value || end.isPending.value)
  // A function, so that the program, day and date are read at the moment of the switch.
  const session = () => ({
    programId: workout.program.id,
    trainingDayId: workout.day.id,
    recordedDate: workout.date,
  })

  async function follow(
    write: Promise<unknown>,
    deloadReasonId: DeloadReason | null,
    text: string,
  ): Promise<void> {
    // isHere is asked after the wait, because the page may have been left meanwhile.
    if ((await announce(write, text)) && isHere()) draft.decide({ deloadReasonId })
  }

  return {
    isSwitching,
    async start(reasonId: DeloadReason): Promise<void> {
      // One flag covers both requests, so a start is also ignored while an end is running.
      if (isSwitching.value) return
      const write = start.mutateAsync({ ...session(), reasonId })
      await follow(write, reasonId, 'Разгрузочная тренировка включена. Веса снижены на 20%')
    },
    async end(): Promise<void> {
      if (isSwitching.value) return
      await follow(end.mutateAsync(session()), null, 'Разгрузочная тренировка отменена')
    },
  }
}
