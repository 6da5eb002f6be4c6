import type { RouteRecordRaw } from 'vue-router'

import { clientRouteGuard, trainerRouteGuard } from '@/identity/guards'

import { scoped } from '../frame/scopedLayout'
import { loadRouteComponent } from '../lazyRoute'
import { clientPages } from './client'
import { getOfflineLoaders, toRouteRecord } from './pages'
import { publicRoutes } from './public'
import { clientCardTabs, loadClientCard, trainerPages } from './trainer'

const loadTrainerLayout = scoped(() => import('../trainer/AppLayout.vue'))
const loadConnectionPage = () => import('../ConnectionRecoveryPage.vue')
const loadRestTimer = () => import('../RestTimer.vue')
const loadClientLayout = scoped(() => import('../client/ClientLayout.vue'))

const clientCard: RouteRecordRaw = {
  path: 'clients/:clientId',
  component: loadRouteComponent(loadClientCard), // stays for the next client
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
    component: loadRouteComponent(loadTrainerLayout),
    beforeEnter: trainerRouteGuard,
    children: [...trainerPages.map(toRouteRecord), clientCard],
  },
  {
    path: '/c',
    component: loadRouteComponent(loadClientLayout),
    beforeEnter: clientRouteGuard,
    children: [
      ...clientPages.map(toRouteRecord),
      { path: 'food-diary', redirect: { name: 'c-nutrition' } },
    ],
  },
  ...publicRoutes,
]

/** What each area must be able to open without a network, by the area's path. */
export const offlinePages = {
  '/': [
    loadConnectionPage,
    loadClientCard,
    ...getOfflineLoaders([...trainerPages, ...clientCardTabs]),
  ],
  '/c': [loadConnectionPage, loadRestTimer, ...getOfflineLoaders(clientPages)],
}
