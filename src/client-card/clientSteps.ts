import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { useRoute, useRouter, type RouteLocationNormalized } from 'vue-router'

import { useClientNavigation } from '@/clients/clientNavigation'

/** Returns the route being navigated to, or the current one. Loading a tab's files may take a while. */
function useNextRoute() {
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

/** The previous and next client, and `stepTo`, which opens a client on the current tab. */
export function useClientSteps(clientId: MaybeRefOrGetter<string>) {
  const router = useRouter()
  const readNextRoute = useNextRoute()
  const { getAdjacentIds } = useClientNavigation()

  return {
    neighbours: computed(() => getAdjacentIds(toValue(clientId))),
    stepTo(id: string | null): void {
      const { name, params } = readNextRoute()
      const tab = (params.clientId && name) || 'client-overview'
      if (id) void router.push({ name: tab, params: { clientId: id } })
    },
  }
}

const OVERLAYS = '[role="dialog"], [role="alertdialog"], [role="menu"], [role="listbox"]'
const TEXT_FIELDS = 'input, textarea, select, [contenteditable="true"]'

/** Whether the keys are needed by a text field or an open dialog. */
const isBusy = ({ target }: Event): boolean =>
  document.querySelector(OVERLAYS) !== null ||
  (target instanceof Element && target.closest(TEXT_FIELDS) !== null)

/** Alt + ← and Alt + → step through the clients, also while one of them is loading. */
export function useSteppingKeys(clientId: MaybeRefOrGetter<string>): void {
  const { neighbours, stepTo } = useClientSteps(clientId)

  useEventListener('keydown', (event) => {
    const isStep = event.key === 'ArrowLeft' || event.key === 'ArrowRight'
    if (!isStep || !event.altKey || event.ctrlKey || event.metaKey || event.shiftKey) return
    const { prev, next, total } = neighbours.value
    if (total === 0 || isBusy(event)) return
    event.preventDefault() // also at the ends of the list, or the browser would go back or forward
    stepTo(event.key === 'ArrowLeft' ? prev : next)
  })
}
