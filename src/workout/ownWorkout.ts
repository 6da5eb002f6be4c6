import type { RouteLocationRaw } from 'vue-router'

import { useToday } from '@/core/dates'
import { useAuthStore } from '@/identity/authStore'

import { findOvertakenDate } from './drafts/unfinished'

/** The way to a trainer's own workout: who comes back after midnight goes on with the one of before. */
export function useOwnWorkoutRoute() {
  const auth = useAuthStore()
  const { today } = useToday()

  return (programId: string, dayId: string): RouteLocationRaw => {
    const scope = auth.durableAuthorizationScopeId ?? ''
    const date = findOvertakenDate(scope, dayId, today.value)
    return { name: 'self-workout', params: { programId, dayId }, query: date ? { date } : {} }
  }
}
