import {
  createRouter,
  type RouteLocationNormalized,
  type Router,
  type RouteRecordRaw,
} from 'vue-router'

import { trainerRouteGuard } from '@/identity/guards'
import { readStoredWebTokens } from '@/identity/webTokenStorage'
import { closeOverlaysBeforePages, createPageHistory } from '@/ui/backButton'

import { isRouteLoader } from './lazyRoute'

declare module 'vue-router' {
  interface RouteMeta {
    /** Pages set the document's title themselves. */
    title?: string
    /** Open to signed-out visitors. */
    public?: boolean
    /** A full-screen task, without the area's navigation. */
    hideNav?: boolean
    legalDoc?: 'terms' | 'privacy' | 'dpa' | 'cookies'
  }
}

let router: Router | undefined

/** The identity server comes back to the start page with this mark after an e-mail was confirmed. */
const isVerifiedReturn = ({ path, query }: RouteLocationNormalized): boolean =>
  path === '/' && query.verified === '1'

/** The modules come while the guard still asks the server who this is. */
function fetchPages({ matched }: RouteLocationNormalized): void {
  if (!readStoredWebTokens()) return // strangers are sent elsewhere
  for (const { components } of matched) {
    const load = components?.default
    // A module that fails now is fetched again, and dealt with, by the router.
    if (isRouteLoader(load)) load().catch(() => undefined)
  }
}

export function createAppRouter(routes: RouteRecordRaw[]): Router {
  router = createRouter({
    history: createPageHistory(),
    routes,
    scrollBehavior(to, from, savedPosition) {
      if (savedPosition) return savedPosition
      const isWayOutOfSection = from.hash !== '' && to.hash === ''
      return to.path === from.path && !isWayOutOfSection ? false : { top: 0 }
    },
  })
  router.beforeEach(fetchPages)
  // The guard of the area itself does not run for moves inside it.
  router.beforeEach((to) => (isVerifiedReturn(to) ? trainerRouteGuard(to) : true))
  closeOverlaysBeforePages(router)
  return router
}

export function getAppRouter(): Router {
  if (!router) throw new Error('Router is not initialized')
  return router
}
