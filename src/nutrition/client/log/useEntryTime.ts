import { shallowRef } from 'vue'

import { addDaysToDate, type LocalDate } from '@/core/dates'
import { MAX_DIARY_DAYS_AHEAD } from '@/domain/foodDiary'

import { readWallClock, type WallTime } from './wallTime'

/** The client's clock, not that of the trainer's device. */
interface ClientClock {
  timeZone: string
  today: LocalDate
}

/** Proposes the current time, or the one chosen for the last food if that was today. */
export function useEntryTime(clock: () => ClientClock) {
  const chosen = shallowRef<{ time: WallTime; on: LocalDate }>()

  return {
    suggest(): WallTime {
      const { timeZone, today } = clock()
      return chosen.value?.on === today ? chosen.value.time : readWallClock(timeZone)
    },
    choose(time: WallTime): void {
      chosen.value = time ? { time, on: clock().today } : undefined
    },
    findLatest: (): WallTime => `${addDaysToDate(clock().today, MAX_DIARY_DAYS_AHEAD)}T23:59`,
  }
}

export type EntryTime = ReturnType<typeof useEntryTime>
