import { onScopeDispose } from 'vue'
import { useRoute, useRouter, type RouteLocationNormalized } from 'vue-router'

/** Returns the route being navigated to, or the current one. Loading a tab's files may take a while. */
export function useNextRoute() {
  const route = useRoute()
  const router = useRouter()
  let next: RouteLocationNormalized | null = null
  const removals = [
    router.beforeEach((to) => void (next = to)),
    router.afterEach((to, _from, failure) => {
      if (!failure || to === next) next = null
    }),
  ]
  onScopeDispose(() => removals.forEach((remove) => remove()))
  return () => next ?? route
}
