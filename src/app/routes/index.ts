import type { RouteRecordRaw } from 'vue-router'

import { clientRouteGuard, trainerRouteGuard } from '@/identity/guards'

import { scoped } from '../frame/scopedLayout'
import { loadRouteComponent } from '../lazyRoute'
import { clientPages, clientParts, loadClientLayout } from './client'
import { getOfflineLoaders, toRouteRecord } from './pages'
import { loadPublicArea, publicRoutes } from './public'
import { clientCardTabs, loadClientCard, loadTrainerLayout, trainerPages } from './trainer'

const loadConnectionPage = () => import('../ConnectionRecoveryPage.vue')

const clientCard: RouteRecordRaw = {
  path: 'clients/:clientId',
  component: loadRouteComponent(loadClientCard), // not recreated for another client
  props: true,
  meta: { title: 'Клиент' },
  children: [
    {
      path: '',
      name: 'client-detail',
      redirect: ({ params }) => ({ name: 'client-overview', params }),
    },
    ...clientCardTabs.map(toRouteRecord),
    { path: 'food-diary', redirect: ({ params }) => ({ name: 'client-nutrition', params }) },
  ],
}

export const routes: RouteRecordRaw[] = [
  {
    path: '/connection',
    name: 'connection-recovery',
    component: loadRouteComponent(loadConnectionPage),
    meta: { title: 'Восстановление соединения' },
  },
  {
    path: '/',
    component: loadRouteComponent(scoped(loadTrainerLayout)),
    beforeEnter: trainerRouteGuard,
    children: [...trainerPages.map(toRouteRecord), clientCard],
  },
  {
    path: '/c',
    component: loadRouteComponent(scoped(loadClientLayout)),
    beforeEnter: clientRouteGuard,
    children: [
      ...clientPages.map(toRouteRecord),
      { path: 'food-diary', redirect: { name: 'c-nutrition' } },
    ],
  },
  ...publicRoutes,
]

function findArea(path: string, isSignedIn: boolean) {
  if (path === '/welcome') return undefined // part of the entry script
  if (publicRoutes.some((route) => path.startsWith(route.path))) return loadPublicArea
  if (!isSignedIn) return undefined // signed-out visitors are redirected
  return /^\/c(\/|$)/.test(path) ? loadClientLayout : loadTrainerLayout
}

/** Starts loading the area's layout before the router exists, since it contains most of the needed code. */
export function fetchArea(path: string, isSignedIn: boolean): void {
  // Ignore failures: the router loads it again and handles the error.
  findArea(path, isSignedIn)?.().catch(() => undefined)
}

/** The loaders of pages that must open without a network, by the area's path. */
export const offlinePages = {
  '/': [
    loadConnectionPage,
    loadClientCard,
    ...getOfflineLoaders([...trainerPages, ...clientCardTabs]),
  ],
  '/c': [loadConnectionPage, ...clientParts, ...getOfflineLoaders(clientPages)],
}
