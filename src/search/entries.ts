/*
 * Turns the service's search answer into groups the dialog can list, and supplies the quick
 * actions in the same shape. A hit's category selects an icon and a function that builds its
 * route, so a new category needs an entry in the table of destinations. Categories missing from
 * the table still show up, with a general icon and a link to the home page.
 */
import { Search } from '@lucide/vue'
import type { Component } from 'vue'

import { pathTo } from '@/core/path'
import type { GlobalSearchCategory, GlobalSearchItem } from '@/domain/search'

import { SECTION_ICONS } from './sectionIcons'

export interface SearchEntry {
  key: string
  title: string
  subtitle?: string
  icon: Component
  route: string
}

export interface SearchGroup {
  heading: string
  entries: SearchEntry[]
}

interface Destination {
  icon: Component
  toRoute: (hit: GlobalSearchItem) => string
}

const ELSEWHERE: Destination = { icon: Search, toRoute: () => '/' }

/**
 * A Map finds nothing for names such as "constructor", which a plain object would inherit, so
 * those take the fallback too.
 */
const DESTINATIONS = new Map<string, Destination>([
  ['clients', { icon: SECTION_ICONS.clients, toRoute: ({ id }) => pathTo`/clients/${id}` }],
  ['exercises', { icon: SECTION_ICONS.exercises, toRoute: () => '/exercises' }],
  [
    'programTemplates',
    { icon: SECTION_ICONS.programs, toRoute: ({ id }) => pathTo`/programs/${id}` },
  ],
  [
    'assignedPrograms',
    {
      icon: SECTION_ICONS.questionnaires,
      // The program's page lies under its client. Without a client id no such path can be built,
      // and the hit leads to the client list.
      toRoute: ({ id, meta }) =>
        meta?.clientId ? pathTo`/clients/${meta.clientId}/program?program=${id}` : '/clients',
    },
  ],
  [
    'navigation',
    { icon: SECTION_ICONS.settings, toRoute: ({ meta }) => meta?.route || '/settings' },
  ],
])

/**
 * Drops categories without hits, so no heading stands alone, and keeps the service's order.
 */
export function toSearchGroups(categories: GlobalSearchCategory[]): SearchGroup[] {
  return categories
    .filter(({ items }) => items.length > 0)
    .map(({ category, categoryLabel, items }) => {
      const { icon, toRoute } = DESTINATIONS.get(category) ?? ELSEWHERE
      // A hit with an empty id is keyed by its title.
      const entries = items.map((hit) => ({
        key: hit.id || hit.title,
        title: hit.title,
        subtitle: hit.subtitle,
        icon,
        route: toRoute(hit),
      }))
      return { heading: categoryLabel, entries }
    })
}

/**
 * The route doubles as the key, so two quick actions must not share one.
 */
const toQuickAction = (title: string, route: string, icon: Component): SearchEntry => ({
  key: route,
  title,
  icon,
  route,
})

export const QUICK_ACTIONS: SearchGroup = {
  heading: 'Быстрые действия',
  entries: [
    toQuickAction('Перейти к клиентам', '/clients', SECTION_ICONS.clients),
    toQuickAction('Перейти к программам', '/programs', SECTION_ICONS.programs),
    toQuickAction('Перейти к упражнениям', '/exercises', SECTION_ICONS.exercises),
  ],
}
