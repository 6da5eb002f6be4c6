import { useEventListener } from '@vueuse/core'
import { computed, onScopeDispose, toValue, type MaybeRefOrGetter } from 'vue'
import { useRoute, useRouter, type RouteLocationNormalized } from 'vue-router'

import { useClientNavigation } from '@/clients/clientNavigation'

/** Where somebody is on the way to: a tab that was opened first has to fetch its files. */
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

/** The clients before and after this one, and the way to them: to the tab that is open now. */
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

/** There the keys belong to the text, or to what is open above the client. */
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
    event.preventDefault() // also at an end of the list, where the browser would leave the client
    stepTo(event.key === 'ArrowLeft' ? prev : next)
  })
}
