/*
 * Prepares the clients for launching a workout. The service's list is first completed with results
 * known to this device, then each day's date is found in the client's time zone, and by that date
 * the progress is recounted. `proposeDay` uses the same dates, so the day selected and the
 * progress shown agree.
 */
import { computed } from 'vue'

import { useTimeZones } from '@/clients/athletes'
import { addDaysToDate, useCalendarDays } from '@/core/dates'
import type { WorkoutLaunchClient, WorkoutLaunchDay } from '@/domain/workoutLaunch'
import { useAuthStore } from '@/identity/authStore'
import { useWorkoutLaunch } from '@/programs/launchQuery'

import { useKnownResults } from '../dayResults'
import { listDrafts } from '../drafts/storage'
import { findBegunDate } from '../drafts/unfinished'
import { trainerScope } from '../scope'
import { findWorkoutDate } from '../workoutDate'
import { findResults, proposeDay, recount } from './launchedDays'

/** All clients with a program and their results, unsent ones included. */
export function useLaunchedClients() {
  const launch = useWorkoutLaunch()
  const { complete } = useKnownResults(trainerScope)

  const cards = computed(() =>
    launch.data.value?.clients.map((card) => {
      const resultsByDay = card.resultsByDay.map(({ dayId, results, readAt }) => {
        // Results read separately carry their own time; the others are as old as the whole list.
        const told = { data: results, dataUpdatedAt: readAt ?? launch.dataUpdatedAt.value }
        return { dayId, results: [...(complete([card.program.id, dayId], told) ?? [])] }
      })
      return { ...card, resultsByDay }
    }),
  )

  const dayIn = useCalendarDays()
  /** Clients who trained yesterday or today: the time zone matters, and is loaded, only for them. */
  const recentIds = computed(() => {
    // With today the 10th this is the 8th, and the strict comparison lets the 9th and 10th pass.
    // ISO dates compare correctly as text.
    const latest = addDaysToDate(dayIn().today, -2)
    const isRecent = ({ resultsByDay }: WorkoutLaunchClient) =>
      resultsByDay.some(({ results }) => results.some((result) => result.recordedDate > latest))
    return (cards.value ?? []).filter(isRecent).map(({ clientId }) => clientId)
  })
  const timeZoneOf = useTimeZones(() => recentIds.value)

  const auth = useAuthStore()
  const drafts = computed(() => listDrafts(auth.durableAuthorizationScopeId ?? ''))
  // Looks for a draft of this day and gives the date it was begun, as seen in the client's time
  // zone.
  const findBegun = ({ clientId }: WorkoutLaunchClient, { id: dayId }: WorkoutLaunchDay) =>
    findBegunDate(drafts.value, { mode: 'trainer', dayId }, dayIn(timeZoneOf(clientId)))
  // Takes the card first, because `recount` and `proposeDay` expect a function of the day alone.
  const findDate = (card: WorkoutLaunchClient) => (day: WorkoutLaunchDay) =>
    findWorkoutDate(
      day.exercises,
      findResults(card, day),
      dayIn(timeZoneOf(card.clientId)),
      findBegun(card, day),
    )

  // Uses `cards`, not the service's list, so that unsent results count.
  const data = computed(() => cards.value?.map((card) => recount(card, findDate(card))))
  return {
    query: { ...launch, data },
    // A draft makes a day the first choice only if it belongs to the date the day would be
    // recorded under now.
    proposeDay: (card: WorkoutLaunchClient) =>
      proposeDay(card, findDate(card), (day) => findBegun(card, day) === findDate(card)(day)),
  }
}
