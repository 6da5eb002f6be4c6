/*
 * Derives both the offered sections and the current one from the route and the offers, so the
 * address is the only place where the choice is kept.
 */
import { computed, toValue } from 'vue'
import { useRoute, useRouter } from 'vue-router'

import { SETTINGS_SECTIONS } from './sections'

/** The available section that the address names, else the first one. */
export function useCurrentSection() {
  const route = useRoute()
  const router = useRouter()

  // Keeps the order of SETTINGS_SECTIONS, as the filter below pairs them by index. A section
  // without a check gives undefined, which counts as offered.
  const offers = SETTINGS_SECTIONS.map(({ id, useIsOffered }) =>
    useIsOffered?.(() => route.query.section === id),
  )
  const sections = computed(() =>
    SETTINGS_SECTIONS.filter((_, index) => toValue(offers[index]) ?? true),
  )
  const current = computed(
    () => sections.value.find(({ id }) => id === route.query.section) ?? sections.value[0],
  )

  const open = (section: string) => router.replace({ query: { ...route.query, section } })

  return { sections, current, open }
}
