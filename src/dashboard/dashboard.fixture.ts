/*
 * Provides the data and the mounted surroundings that the dashboard's tests share. A test starts
 * from `quietMorning` or `createEpisode`, changes what matters to it, lets a fake service return
 * it and then calls `openPage`. That creates a new query client, Pinia instance and in-memory
 * router, so a second opening in one test doesn't find the first one's cached answers in memory.
 */
import { VueQueryPlugin } from '@tanstack/vue-query'
import { createPinia } from 'pinia'
import { render } from 'vitest-browser-vue'
import { h, type Component } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'

import { createAppQueryClient } from '@/core/queryClient'
import type { RedFlagEpisode } from '@/domain/redFlag'
import type { TrainerDashboard } from '@/domain/trainerDashboard'
import AppToaster from '@/ui/AppToaster.vue'
import ConfirmDialog from '@/ui/confirm/ConfirmDialog.vue'

/**
 * Shared by the tests, so copy it with a spread and don't change it in place.
 */
export const quietMorning: TrainerDashboard = {
  overview: { totalClients: 1, activeClients: 1, pendingCheckIns: 0, totalPrograms: 0 },
  pendingCheckIns: [],
  pendingCheckInsCount: 0,
  expiringPrograms: [],
  expiringProgramsCount: 0,
  inactiveClients: [],
  inactiveClientsCount: 0,
  redFlags: [],
}

/**
 * The defaults describe a new signal that is still detected; `changes` is spread last and wins.
 */
export const createEpisode = (changes: Partial<RedFlagEpisode> = {}): RedFlagEpisode => ({
  episodeId: 'missed',
  clientId: 'pavel',
  clientName: 'Павел Громов',
  type: 'low_compliance',
  description: 'Пропустил 3 тренировки',
  severity: 'danger',
  actionPath: '/clients/pavel/program',
  triageStatus: 'new',
  note: null,
  snoozedUntilDate: null,
  riskScore: 50,
  isCurrentlyDetected: true,
  lastSeenOnUtc: '2026-04-16T08:00:00Z',
  ...changes,
})

/** Renders a page of the trainer's area with the toaster and the confirmation dialog. */
export async function openPage(
  component: Component,
  { path = '/', scope = null }: { path?: string; scope?: string | null } = {},
) {
  const queryClient = createAppQueryClient(() => scope)
  const empty = { render: () => null }
  // The tested component answers at two paths; the empty ones exist so that links by name resolve.
  const routes = [
    { path: '/clients/:clientId/signals', component, props: true },
    { path: '/clients/:clientId/overview', name: 'client-overview', component: empty },
    { path: '/clients/:clientId/program', name: 'client-program', component: empty },
    { path: '/clients/:clientId/checkins/:checkinId', name: 'checkin-review', component: empty },
    { path: '/clients/at-risk', name: 'clients-at-risk', component: empty },
    { path: '/redflags', name: 'redflags-catalog', component: empty },
    { path: '/', component },
  ]
  const router = createRouter({ history: createMemoryHistory(), routes })
  // Navigating first gives the first render its route, including the `clientId` prop of the
  // signals path.
  await router.push(path)
  const screen = await render(
    { render: () => [h(RouterView), h(AppToaster), h(ConfirmDialog)] },
    { global: { plugins: [createPinia(), router, [VueQueryPlugin, { queryClient }]] } },
  )
  return { ...screen, queryClient, router }
}
