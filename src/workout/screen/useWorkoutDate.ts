import { until } from '@vueuse/core'
import { computed, effectScope, onScopeDispose, shallowRef, watch, type Ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import {
  formatLocalDate,
  parseLocalDate,
  useCalendarDays,
  useToday,
  type LocalDate,
} from '@/core/dates'
import { runAsUnsafeWork } from '@/core/unsafeWork'
import { useAuthStore } from '@/identity/authStore'

import { useDayResults } from '../dayResults'
import { listDrafts } from '../drafts/storage'
import { findBegunDate } from '../drafts/unfinished'
import type { WorkoutScope } from '../scope'
import { findWorkoutDate } from '../workoutDate'
import type { WorkoutDay } from './workoutProps'

type Program = Readonly<Ref<{ trainingDays: readonly WorkoutDay[] } | null | undefined>>
/** The athlete's time zone. Undefined: not loaded yet; null: the device's time zone. */
type TimeZone = Readonly<Ref<string | null | undefined>>

function readDate(given: unknown): LocalDate | null {
  const [date] = [given].flat()
  const isDate = typeof date === 'string' && formatLocalDate(parseLocalDate(date)) === date
  return isDate ? date : null
}

function useDateToRecord(scope: WorkoutScope, program: Program, timeZone: TimeZone) {
  const { params } = useRoute()
  const dayId = String(params.dayId)
  const dayIn = useCalendarDays()
  const auth = useAuthStore()
  const drafts = listDrafts(auth.durableAuthorizationScopeId ?? '')
  const isNight = () => dayIn(timeZone.value).evening !== null
  const results = useDayResults(scope, String(params.programId), dayId, isNight)

  return computed(() => {
    if (timeZone.value === undefined) return undefined
    const day = dayIn(timeZone.value)
    if (day.evening && program.value === undefined) return undefined
    const begunDate = findBegunDate(drafts, { mode: scope.name, dayId }, day)
    const exercises = program.value?.trainingDays.find(({ id }) => id === dayId)?.exercises ?? []
    const date = findWorkoutDate(exercises, results.data.value ?? [], day, begunDate)
    // After midnight, a workout may have begun on another device yesterday: wait for the service's results.
    const isAsking = results.isFetching.value && !results.isPaused.value
    const isCertain = date !== day.today || begunDate || !day.evening || !isAsking
    return isCertain ? date : undefined
  })
}

/**
 * The date of a workout: when it was begun, or else today. It is written to the URL, so that neither
 * midnight nor a reload splits the workout into two dates.
 */
export function useWorkoutDate(
  scope: WorkoutScope,
  program: Program,
  useTimeZone: () => TimeZone = () => shallowRef(null),
) {
  const route = useRoute()
  const router = useRouter()
  const { today } = useToday()
  const known = shallowRef(readDate(route.query.date))

  const search = effectScope(true)
  let isAwaited = false
  function end(date: LocalDate | undefined): void {
    if (!date) return
    known.value = date
    search.stop()
  }
  if (!known.value) {
    search.run(() => {
      watch(useDateToRecord(scope, program, useTimeZone()), end, { immediate: true })
    })
  }
  // Results recorded on the page wait for the date, so it is found out even after the page is left.
  onScopeDispose(() => {
    if (!isAwaited) search.stop()
  })
  function learn(): Promise<LocalDate> {
    isAwaited = true
    return runAsUnsafeWork(() => until(known).not.toBeNull())
  }

  watch(
    known,
    (date) => {
      if (!date || readDate(route.query.date)) return
      void router.replace({ query: { ...route.query, date } })
    },
    { immediate: true },
  )
  return {
    /** The workout's date; until it is known, the device's current date. */
    date: computed(() => readDate(route.query.date) ?? known.value ?? today.value),
    /** Resolves to the date once it is known; undefined when it is known already. */
    learnDate: computed(() => (known.value ? undefined : learn)),
  }
}
