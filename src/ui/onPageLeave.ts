import { inject } from 'vue'
import { matchedRouteKey, onBeforeRouteLeave, onBeforeRouteUpdate } from 'vue-router'

/**
 * Asks before the page gives way to another one, or to the same page of another record. Tabs and
 * filters in its address don't count.
 */
export function onPageLeave(mayLeave: () => Promise<boolean>): void {
  const record = inject(matchedRouteKey, undefined)?.value
  if (!record) return // no page, such as a dialog above all of them

  const toAddress = (params: object): string =>
    JSON.stringify(Object.entries(params).filter(([name]) => record.path.includes(`:${name}`)))
  onBeforeRouteLeave(mayLeave)
  onBeforeRouteUpdate((to, from) => toAddress(to.params) === toAddress(from.params) || mayLeave())
}
