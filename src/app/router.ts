import {
  createRouter,
  START_LOCATION,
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
    /** The initial document title; pages may set their own. */
    title?: string
    /** Open to signed-out visitors. */
    public?: boolean
    /** A full-screen task, without the area's navigation. */
    hideNav?: boolean
    legalDoc?: 'terms' | 'privacy' | 'dpa' | 'cookies'
  }
}

let router: Router | undefined

/** After an e-mail confirmation the identity server redirects to the start page with `verified=1`. */
const isVerifiedReturn = ({ path, query }: RouteLocationNormalized): boolean =>
  path === '/' && query.verified === '1'

/** Loads the page's modules in parallel with the guard's request to the server. */
function fetchPages({ matched }: RouteLocationNormalized): void {
  if (!readStoredWebTokens()) return // signed-out visitors are redirected
  for (const { components } of matched) {
    const load = components?.default
    // Ignore failures: the router loads the module again and handles the error.
    if (isRouteLoader(load)) load().catch(() => undefined)
  }
}

export function createAppRouter(routes: RouteRecordRaw[]): Router {
  router = createRouter({
    history: createPageHistory(),
    routes,
    async scrollBehavior(to, from, savedPosition) {
      // A new page stands at its top already, and scrolling there would cost an additional layout.
      if (from === START_LOCATION && !savedPosition) return false
      await new Promise(requestAnimationFrame) // avoids an additional layout of the page
      if (savedPosition) return savedPosition
      const isWayOutOfSection = from.hash !== '' && to.hash === ''
      return to.path === from.path && !isWayOutOfSection ? false : { top: 0 }
    },
  })
  router.beforeEach(fetchPages)
  // The area's own guard (beforeEnter) doesn't run for navigations inside the area.
  router.beforeEach((to) => (isVerifiedReturn(to) ? trainerRouteGuard(to) : true))
  closeOverlaysBeforePages(router)
  return router
}

export function getAppRouter(): Router {
  if (!router) throw new Error('Router is not initialized')
  return router
}
