/*
 * Finds a draft that the client can go on with, keeps it in one shared ref and derives from it the
 * place to link to. The search runs again when the user, the day or the address changes, and when
 * drafts change in this tab or another. The draft found is then checked against the program and
 * the stored results: one that leads nowhere is passed over in favour of the next, and one already
 * recorded in full is removed. Until the program has answered, the draft counts as usable.
 */
import { useEventListener } from '@vueuse/core'
import { computed, shallowRef, watch } from 'vue'
import { useRoute } from 'vue-router'

import { useCalendarDays } from '@/core/dates'
import { readSessionMark, writeSessionMark } from '@/core/sessionMark'
import { useAuthStore } from '@/identity/authStore'

import { isDayRecorded } from './dayRecorded'
import { useDayResults } from './dayResults'
import { DRAFT_CHANGED_EVENT } from './drafts/changes'
import { isDraftKey, removeDraft, toDraftKey, type DraftPlace } from './drafts/storage'
import { declineForGood, findUnfinishedWorkout, type UnfinishedWorkout } from './drafts/unfinished'
import { useMyProgramDetail } from './queries'
import { clientScope } from './scope'

/**
 * The scope is encoded so that a colon in it cannot be taken for a separator of the key. The date
 * is part of the key, so dismissing one day's workout leaves the same training day on another date
 * on offer.
 */
const dismissalMark = (scope: string, { programId, dayId, date }: DraftPlace): string =>
  `palvano:continue-dismissed:v2:${encodeURIComponent(scope)}:${programId}:${dayId}:${date}`

/** Offers a client to go on with a half recorded workout. */
export function useUnfinishedWorkout() {
  const auth = useAuthStore()
  const route = useRoute()
  const dayIn = useCalendarDays()
  // Replaced as a whole by each search and never changed in place, which is what a shallow ref
  // needs to notify its readers.
  const workout = shallowRef<UnfinishedWorkout | null>(null)
  /** Drafts with which nobody can go on, since the program or its training day is gone. */
  const lost = new Set<string>()

  function look(): void {
    const scope = auth.durableAuthorizationScopeId
    // Declined drafts are skipped inside the search rather than hidden afterwards, so that an
    // older draft can take their place.
    const isDeclined = (place: DraftPlace): boolean =>
      scope !== null &&
      (lost.has(toDraftKey(scope, place)) || readSessionMark(dismissalMark(scope, place)))
    workout.value = scope ? findUnfinishedWorkout(scope, dayIn(), isDeclined) : null
  }

  /** Not on the workout page: it needs no banner, and reading all drafts would slow typing. */
  function lookElsewhere(): void {
    if (route.name !== 'c-workout') look()
  }

  function findKey(): string | undefined {
    const scope = auth.durableAuthorizationScopeId
    return scope && workout.value ? toDraftKey(scope, workout.value) : undefined
  }

  function dismiss(): void {
    const scope = auth.durableAuthorizationScopeId
    if (!scope || !workout.value) return
    // The session mark is only the fallback for when declining for good did not succeed. The
    // search that follows may bring up another draft.
    const isForGood = declineForGood(toDraftKey(scope, workout.value))
    if (!isForGood) writeSessionMark(dismissalMark(scope, workout.value), true)
    look()
  }

  // The full path includes the query, so every navigation searches again, and unlike the events
  // below it does so on the workout page too.
  watch([() => auth.durableAuthorizationScopeId, () => dayIn(), () => route.fullPath], look, {
    immediate: true,
  })
  useEventListener(window, DRAFT_CHANGED_EVENT, lookElsewhere)
  // Browsers send this event only to the other documents of the same origin, so it covers changes
  // made in another tab.
  useEventListener(window, 'storage', ({ key }) => {
    const scope = auth.durableAuthorizationScopeId
    if (scope && isDraftKey(scope, key)) lookElsewhere()
  })

  const programId = computed(() => workout.value?.programId ?? '')
  const dayId = computed(() => workout.value?.dayId ?? '')
  const date = computed(() => workout.value?.date ?? dayIn().today)
  // An address without a date means today, the same default as for the date of the draft.
  const isOpen = computed(
    () =>
      route.name === 'c-workout' &&
      route.params.programId === programId.value &&
      route.params.dayId === dayId.value &&
      (route.query.date ?? dayIn().today) === date.value,
  )

  const { data: program } = useMyProgramDetail(programId, () => !isOpen.value)
  const day = computed(() => program.value?.trainingDays.find(({ id }) => id === dayId.value))
  // Undefined means not known yet and never counts as gone. If only the day is missing, the draft
  // is given up only when it names no exercises.
  const isGone = computed(
    () =>
      program.value === null ||
      (program.value !== undefined && !day.value && workout.value?.exerciseIds.length === 0),
  )
  // The workout is watched as well, because isGone can stay true from one draft to the next of the
  // same deleted program. The search ends, since each lost key is excluded from then on.
  watch([isGone, workout], ([isGone]) => {
    const key = findKey()
    if (!isGone || !key) return
    lost.add(key)
    look()
  })

  // A draft whose workout was fully recorded on another device is removed, unless it is open here.
  const mayBeRecorded = (): boolean =>
    workout.value !== null && !workout.value.needsDecision && !isOpen.value
  const { data: results } = useDayResults(clientScope, programId, dayId, mayBeRecorded)
  // Program and results may arrive in either order, so each of them starts the check. The
  // condition is tested again here, so that results already loaded cannot remove a draft that is
  // open or needs a decision.
  watch([workout, isOpen, day, results], () => {
    const key = findKey()
    if (!key || !workout.value || !day.value || !results.value || !mayBeRecorded()) return
    const exerciseIds = workout.value.exerciseIds.map((id) => ({ id }))
    // Exercises named by the draft count besides those of the day: with "a" and "b" recorded, a
    // draft holding a removed exercise is not yet complete.
    const exercises = [...day.value.exercises, ...exerciseIds]
    if (isDayRecorded(exercises, results.value, date.value)) removeDraft(key)
  })

  return {
    hasUnfinishedWorkout: computed(() => workout.value !== null && !isGone.value && !isOpen.value),
    programId,
    dayId,
    date,
    dismiss,
  }
}
