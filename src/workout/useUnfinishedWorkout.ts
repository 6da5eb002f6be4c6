import { useEventListener } from '@vueuse/core'
import { computed, ref, shallowRef, watch, watchEffect } from 'vue'
import { useRoute } from 'vue-router'

import { useToday } from '@/core/dates'
import { readSessionMark, writeSessionMark } from '@/core/sessionMark'
import { useMyDashboard } from '@/home/dashboard'
import { useAuthStore } from '@/identity/authStore'

import { DRAFT_CHANGED_EVENT, isDraftKey, removeDraft, toDraftKey } from './drafts/storage'
import { findUnfinishedWorkout, type UnfinishedWorkout } from './drafts/unfinished'

const dismissalMark = (scope: string, { programId, dayId, date }: UnfinishedWorkout): string =>
  `palvano:continue-dismissed:v2:${encodeURIComponent(scope)}:${programId}:${dayId}:${date}`

/** Leads a client back to a workout that they left half recorded. */
export function useUnfinishedWorkout() {
  const auth = useAuthStore()
  const route = useRoute()
  const { today } = useToday()
  const workout = shallowRef<UnfinishedWorkout | null>(null)
  const isDismissed = ref(false)

  function look(): void {
    const scope = auth.durableAuthorizationScopeId
    workout.value = scope ? findUnfinishedWorkout(scope, today.value) : null
    isDismissed.value =
      scope !== null &&
      workout.value !== null &&
      readSessionMark(dismissalMark(scope, workout.value))
  }

  function dismiss(): void {
    const scope = auth.durableAuthorizationScopeId
    if (scope && workout.value) writeSessionMark(dismissalMark(scope, workout.value), true)
    isDismissed.value = true
  }

  watch([() => auth.durableAuthorizationScopeId, today, () => route.fullPath], look, {
    immediate: true,
  })
  useEventListener(window, DRAFT_CHANGED_EVENT, look)
  useEventListener(window, 'storage', ({ key }) => {
    const scope = auth.durableAuthorizationScopeId
    if (scope && isDraftKey(scope, key)) look()
  })

  const isOpen = computed(
    () =>
      route.name === 'c-workout' &&
      route.params.programId === workout.value?.programId &&
      route.params.dayId === workout.value?.dayId &&
      (route.query.date ?? today.value) === workout.value?.date,
  )

  // What was recorded on another device leaves nothing to go on with here; who is at it still, corrects.
  const { data: dashboard } = useMyDashboard(() => workout.value !== null)
  watchEffect(() => {
    const scope = auth.durableAuthorizationScopeId
    const left = workout.value
    const recorded = dashboard.value?.todayWorkout
    if (!scope || !left || left.needsDecision || isOpen.value) return
    const isRecorded =
      recorded?.alreadyRecordedToday === true &&
      recorded.programId === left.programId &&
      recorded.dayId === left.dayId &&
      left.date === today.value
    if (isRecorded) removeDraft(toDraftKey(scope, left))
  })

  return {
    hasUnfinishedWorkout: computed(
      () => workout.value !== null && !isDismissed.value && !isOpen.value,
    ),
    programId: computed(() => workout.value?.programId ?? ''),
    dayId: computed(() => workout.value?.dayId ?? ''),
    date: computed(() => workout.value?.date ?? today.value),
    dismiss,
  }
}
