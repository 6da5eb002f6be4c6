import { useEventListener } from '@vueuse/core'
import { computed, ref, shallowRef, watch } from 'vue'
import { useRoute } from 'vue-router'

import { useCalendarDays } from '@/core/dates'
import { readSessionMark, writeSessionMark } from '@/core/sessionMark'
import { useAuthStore } from '@/identity/authStore'

import { isDayRecorded } from './dayRecorded'
import { useDayResults } from './dayResults'
import { DRAFT_CHANGED_EVENT } from './drafts/changes'
import { isDraftKey, removeDraft, toDraftKey } from './drafts/storage'
import { findUnfinishedWorkout, type UnfinishedWorkout } from './drafts/unfinished'
import { useMyProgramDetail } from './queries'
import { clientScope } from './scope'

const dismissalMark = (scope: string, { programId, dayId, date }: UnfinishedWorkout): string =>
  `palvano:continue-dismissed:v2:${encodeURIComponent(scope)}:${programId}:${dayId}:${date}`

/** Offers a client to go on with a half recorded workout. */
export function useUnfinishedWorkout() {
  const auth = useAuthStore()
  const route = useRoute()
  const dayIn = useCalendarDays()
  const workout = shallowRef<UnfinishedWorkout | null>(null)
  const isDismissed = ref(false)

  function look(): void {
    const scope = auth.durableAuthorizationScopeId
    workout.value = scope ? findUnfinishedWorkout(scope, dayIn()) : null
    isDismissed.value =
      scope !== null &&
      workout.value !== null &&
      readSessionMark(dismissalMark(scope, workout.value))
  }

  /** Not on the workout page: it needs no banner, and reading all drafts would slow typing. */
  function lookElsewhere(): void {
    if (route.name !== 'c-workout') look()
  }

  function dismiss(): void {
    const scope = auth.durableAuthorizationScopeId
    if (scope && workout.value) writeSessionMark(dismissalMark(scope, workout.value), true)
    isDismissed.value = true
  }

  watch([() => auth.durableAuthorizationScopeId, () => dayIn(), () => route.fullPath], look, {
    immediate: true,
  })
  useEventListener(window, DRAFT_CHANGED_EVENT, lookElsewhere)
  useEventListener(window, 'storage', ({ key }) => {
    const scope = auth.durableAuthorizationScopeId
    if (scope && isDraftKey(scope, key)) lookElsewhere()
  })

  const programId = computed(() => workout.value?.programId ?? '')
  const dayId = computed(() => workout.value?.dayId ?? '')
  const date = computed(() => workout.value?.date ?? dayIn().today)
  const isOpen = computed(
    () =>
      route.name === 'c-workout' &&
      route.params.programId === programId.value &&
      route.params.dayId === dayId.value &&
      (route.query.date ?? dayIn().today) === date.value,
  )

  const { data: program } = useMyProgramDetail(programId, () => !isOpen.value)
  const day = computed(() => program.value?.trainingDays.find(({ id }) => id === dayId.value))
  const isGone = computed(
    () =>
      program.value === null ||
      (program.value !== undefined && !day.value && !workout.value?.outlivesProgram),
  )

  // A draft whose workout was fully recorded on another device is removed, unless it is open here.
  const mayBeRecorded = (): boolean =>
    workout.value !== null && !workout.value.needsDecision && !isOpen.value
  const { data: results } = useDayResults(clientScope, programId, dayId, mayBeRecorded)
  watch([workout, isOpen, day, results], () => {
    const scope = auth.durableAuthorizationScopeId
    if (!scope || !workout.value || !day.value || !results.value || !mayBeRecorded()) return
    if (!isDayRecorded(day.value.exercises, results.value, date.value)) return
    removeDraft(toDraftKey(scope, workout.value))
  })

  return {
    hasUnfinishedWorkout: computed(
      () => workout.value !== null && !isGone.value && !isDismissed.value && !isOpen.value,
    ),
    programId,
    dayId,
    date,
    dismiss,
  }
}
