import type { RouteRecordRaw } from 'vue-router'

import { forEachRecord } from '../frame/forEachRecord'
import { loadRouteComponent, type PageLoader } from '../lazyRoute'

/** One row of a route table. */
export interface PageRoute {
  path: string
  name: string
  /** Tabs of a page go by the title of that page. */
  title?: string
  load: PageLoader
  /** Else the page is made anew for another record. */
  stays?: true
  /** A full-screen task, without the area's navigation. */
  hideNav?: true
  /** Must open without a network: fetched ahead, as soon as the browser is idle. */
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
