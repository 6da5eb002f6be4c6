import type { RouteRecordRaw } from 'vue-router'

import { forEachRecord } from '../frame/forEachRecord'
import { loadRouteComponent, type PageLoader } from '../lazyRoute'

/** One row of a route table. */
export interface PageRoute {
  path: string
  name: string
  /** Left out for tabs, which use the title of their page. */
  title?: string
  load: PageLoader
  /** Keeps the component when the URL names another record; by default it is recreated. */
  stays?: true
  /** A full-screen task, without the area's navigation. */
  hideNav?: true
  /** Must open without a network, so it is prefetched when the browser is idle. */
  offline?: true
}

export function toRouteRecord({
  path,
  name,
  title,
  load,
  stays,
  hideNav,
}: PageRoute): RouteRecordRaw {
  return {
    path,
    name,
    component: loadRouteComponent(stays ? load : forEachRecord(load)),
    meta: { ...(title && { title }), ...(hideNav && { hideNav }) },
  }
}

export function getOfflineLoaders(pages: PageRoute[]): PageLoader[] {
  return pages.filter(({ offline }) => offline).map(({ load }) => load)
}
