import { inject, onScopeDispose, provide, type InjectionKey } from 'vue'
import { matchedRouteKey, type NavigationGuard, type RouteLocation } from 'vue-router'

const SECTION: InjectionKey<string> = Symbol('section')

/** What stands below goes with its section, which this part of the query names. */
export const provideSections = (queryName: string): void => provide(SECTION, queryName)

/**
 * Asks before the page gives way to another one, or to the same page of another record. Of tabs and
 * filters in its address, only the section counts.
 */
export function onPageLeave(mayLeave: () => Promise<boolean>): void {
  const record = inject(matchedRouteKey, undefined)?.value
  if (!record) return // no page, such as a dialog above all of them

  const section = inject(SECTION, undefined)
  const toAddress = ({ params, query }: Pick<RouteLocation, 'params' | 'query'>): string =>
    JSON.stringify([
      Object.entries(params).filter(([name]) => record.path.includes(`:${name}`)),
      section && query[section],
    ])
  const mayUpdate: NavigationGuard = (to, from) => toAddress(to) === toAddress(from) || mayLeave()

  // The router's own hooks fall silent while a part of the page is kept alive out of sight.
  record.leaveGuards.add(mayLeave)
  record.updateGuards.add(mayUpdate)
  onScopeDispose(() => {
    record.leaveGuards.delete(mayLeave)
    record.updateGuards.delete(mayUpdate)
  })
}
