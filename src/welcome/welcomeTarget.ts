/*
 * Works out from the query and the kind of user which page opens after signing in.
 */
import { computed, type ComputedRef } from 'vue'
import { useRoute } from 'vue-router'

import { readRedirectTarget } from '@/core/redirectTarget'
import { useAuthStore } from '@/identity/authStore'

/**
 * Compares whole path segments without query or hash: "/cookies" becomes "/cookies/" and isn't
 * within "/c", while "/c" and "/c/training" are.
 */
const isWithin = (target: string, area: string): boolean =>
  new URL(target, location.origin).pathname.replace(/\/$/, '').concat('/').startsWith(`${area}/`)

export interface WelcomeTarget {
  /** The page that the visitor requested. */
  target: ComputedRef<string>
  /** The page that opens after signing in. */
  destination: ComputedRef<string>
}

export function useWelcomeTarget(): WelcomeTarget {
  const route = useRoute()
  const auth = useAuthStore()
  const target = computed(() => {
    const wanted = readRedirectTarget(route.query.redirect)
    // Signing in must not lead back to the page for signing in.
    return isWithin(wanted, '/welcome') ? '/' : wanted
  })
  const destination = computed(() =>
    auth.isClient && !isWithin(target.value, '/c') ? '/c' : target.value,
  )
  return { target, destination }
}
