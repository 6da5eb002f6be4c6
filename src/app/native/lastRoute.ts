import type { RouteLocation, Router } from 'vue-router'

import { parseRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

const KEY = 'palvano.native.lastRoute.v1'
const MEMORY = 2 * 60 * 60 * 1000
const LONGEST_PATH = 2048
const HOME_PAGES = ['dashboard', 'c-home']
const AREAS = ['/', '/c']
/** Query parameters of URLs that are valid only once and must not be restored. */
const ONE_TIME_MARKS = ['verified', 'redirect']

interface LastRoute {
  path: string
  /** The authorization scope of the person who was signed in. */
  scope: string
  leftAt: number
}

export interface RestoredRoute {
  ageMs: number
}

function read(): LastRoute | null {
  const { path, scope, leftAt } = parseRecord(deviceValues.read(KEY)) ?? {}
  const isPath = typeof path === 'string' && path.startsWith('/') && path.length <= LONGEST_PATH
  if (!isPath || typeof scope !== 'string' || !Number.isFinite(leftAt)) return null
  return { path, scope, leftAt: Number(leftAt) }
}

const write = (path: string, scope: string): boolean =>
  deviceValues.write(KEY, JSON.stringify({ path, scope, leftAt: Date.now() }))

const isHome = ({ name }: RouteLocation): boolean => HOME_PAGES.includes(String(name))
const isInArea = ({ matched }: RouteLocation): boolean => AREAS.includes(matched[0]?.path ?? '')
const isLasting = ({ fullPath, query }: RouteLocation): boolean =>
  fullPath.length <= LONGEST_PATH && !ONE_TIME_MARKS.some((mark) => mark in query)

/** The person's page that was left within the last two hours, if it isn't the home page. */
export function findLastPage(router: Router, scope: string | null) {
  const left = read()
  if (!left || left.scope !== scope) return null
  const ageMs = Date.now() - left.leftAt
  if (ageMs < 0 || ageMs > MEMORY) return null
  const target = router.resolve(left.path)
  return isHome(target) || !isInArea(target) ? null : { path: target.fullPath, ageMs }
}

/**
 * Phones stop applications in the background. After a restart this opens the last page again instead of the
 * home page.
 */
export async function restoreLastRoute(
  router: Router,
  scope: string | null,
): Promise<RestoredRoute | null> {
  const last = isHome(router.currentRoute.value) ? findLastPage(router, scope) : null
  if (!last) return null
  const { path, ageMs } = last
  const failure = await router.replace(path).catch(() => true)
  return !failure && router.currentRoute.value.fullPath === path ? { ageMs } : null
}

/** Stores the current page and every later one for `restoreLastRoute`. */
export function rememberRoutes(router: Router, getScope: () => string | null): void {
  function remember(route: RouteLocation): void {
    const scope = getScope()
    if (scope && isInArea(route) && isLasting(route)) write(route.fullPath, scope)
  }
  remember(router.currentRoute.value)
  router.afterEach((route, _from, failure) => {
    if (!failure) remember(route)
  })
  document.addEventListener('visibilitychange', () => {
    const last = document.hidden ? read() : null
    if (last && last.scope === getScope()) write(last.path, last.scope)
  })
}
