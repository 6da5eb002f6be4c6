/*
 * Weighs the connection, an already recorded result and the card's own blocking reason into one
 * obstacle, null when none applies, with a shorter hint beside it.
 */
import { computed } from 'vue'

import { useConnectivity } from '@/core/connectivity'

import type { ExerciseCardProps } from './cardProps'

/** Whether a replacement can be chosen from the exercise library now, and the reason if not. */
export function useLibraryAccess(card: ExerciseCardProps, isRecorded = false) {
  const { status } = useConnectivity()
  const isOnline = computed(() => status.value === 'online')
  const obstacle = computed(() => {
    if (!isOnline.value) return 'Выбор из библиотеки доступен только онлайн'
    if (isRecorded) return 'Выберите замену из библиотеки до записи результата'
    return card.adHocBlockedReason ?? null
  })
  return {
    isOnline,
    obstacle,
    hint: computed(() => {
      // Ranks differently from `obstacle`: offline with a blocking reason, the obstacle names the
      // connection, but the hint gives that reason.
      if (card.adHocBlockedReason) return card.adHocBlockedReason
      return obstacle.value
        ? 'Только онлайн до записи результата'
        : 'Любое упражнение тренера или базы'
    }),
  }
}

export type LibraryAccess = ReturnType<typeof useLibraryAccess>
