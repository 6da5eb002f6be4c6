import { computed } from 'vue'

import type { DeloadReason } from '@/domain/workout'
import { toast } from '@/ui/toast'

import { useDeload } from '../storedChanges'
import type { Workout } from './useWorkout'
import type { WorkoutProps } from './workoutProps'

/** Turns a workout's deload on and off. Needs a connection, as the other person is notified at once. */
export function useDeloadSwitch(workout: WorkoutProps, { draft }: Workout) {
  const { start, end } = useDeload(workout.scope)
  const isSwitching = computed(() => start.isPending.value || end.isPending.value)
  const session = () => ({
    programId: workout.program.id,
    trainingDayId: workout.day.id,
    recordedDate: workout.date,
  })

  function follow(deloadReasonId: DeloadReason | null, text: string): void {
    draft.decide({ deloadReasonId })
    toast.success(text)
  }

  return {
    isSwitching,
    start(reasonId: DeloadReason): void {
      if (isSwitching.value) return
      start.mutate(
        { ...session(), reasonId },
        {
          onSuccess: () =>
            follow(reasonId, 'Разгрузочная тренировка включена. Веса снижены на 20%'),
        },
      )
    },
    end(): void {
      if (isSwitching.value) return
      end.mutate(session(), {
        onSuccess: () => follow(null, 'Разгрузочная тренировка отменена'),
      })
    },
  }
}
