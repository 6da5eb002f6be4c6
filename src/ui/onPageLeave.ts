import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'
import { matchedRouteKey, type NavigationGuard, type RouteLocation } from 'vue-router'

const SECTION: InjectionKey<string> = Symbol('section')

/** Tells components below that the page's section (tab) is named by this query parameter. */
export const provideSections = (queryName: string): void => provide(SECTION, queryName)

/**
 * Calls `mayLeave` before the route changes to another page, record or section. Other query parameters,
 * such as filters, don't count as leaving.
 */
export function onPageLeave(mayLeave: (to: RouteLocation) => Promise<boolean>): void {
  const record = inject(matchedRouteKey, undefined)?.value
  if (!record) return // used outside of a page, e.g. in a dialog of the whole application

  const section = inject(SECTION, undefined)
  const toAddress = ({ params, query }: Pick<RouteLocation, 'params' | 'query'>): string =>
    JSON.stringify([
      Object.entries(params).filter(([name]) => record.path.includes(`:${name}`)),
      section && query[section],
    ])
  const mayUpdate: NavigationGuard = (to, from) => toAddress(to) === toAddress(from) || mayLeave(to)

  // onBeforeRouteLeave isn't called for components deactivated by KeepAlive, so add the guards directly.
  record.leaveGuards.add(mayLeave)
  record.updateGuards.add(mayUpdate)
  onScopeDispose(() => {
    record.leaveGuards.delete(mayLeave)
    record.updateGuards.delete(mayUpdate)
  })
}
