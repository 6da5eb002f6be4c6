/*
 * Builds the ordered list of sections for a progress page and tracks which one is open. The
 * caller's body sections go between weight and strength. Setting `current` to an id makes
 * `section` yield the matching entry.
 */
import { computed, ref, type Component } from 'vue'

import CardioProgressSection from '../CardioProgressSection.vue'
import MobilityComplianceCard from '../MobilityComplianceCard.vue'
import { useMyMeasurements, useMyStrengthExercises } from './queries'
import type { OwnProgressScope } from './scope'
import StrengthSection from './StrengthSection.vue'
import WeightSection from './WeightSection.vue'

interface Section {
  id: string
  label: string
  content: Component
  props?: object
}

/** The sections of a progress page, shown one at a time. `ofBody` differs between clients and trainers. */
export function useSections(scope: OwnProgressScope, ofBody: readonly Section[]) {
  // Two shapes of props: the weight and strength sections take the whole scope, cardio and
  // mobility only its view mode.
  const [figures, training] = [{ scope }, { mode: scope.mode }]
  const first: Section = { id: 'weight', label: 'Вес', content: WeightSection, props: figures }
  const sections: Section[] = [
    first,
    ...ofBody,
    { id: 'strength', label: 'Сила', content: StrengthSection, props: figures },
    { id: 'cardio', label: 'Кардио', content: CardioProgressSection, props: training },
    { id: 'mobility', label: 'Мобильность', content: MobilityComplianceCard, props: training },
  ]

  // Prefetched, so that the other sections open at once.
  useMyMeasurements(scope)
  useMyStrengthExercises(scope)

  const current = ref(first.id)
  // An id that matches no section shows the weight section, so `section` is never undefined.
  const section = computed(() => sections.find(({ id }) => id === current.value) ?? first)
  return { sections, current, section }
}
