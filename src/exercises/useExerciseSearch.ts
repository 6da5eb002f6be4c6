import { computed, ref } from 'vue'

import type { ExerciseType } from '@/domain/exercise'
import { useDebouncedSearch } from '@/ui/useDebouncedSearch'

import { muscleGroupIdsForRegion, type MuscleRegion } from './regions'
import type { ExerciseSearchParams } from './search'

/**
 * The search text and filters, shared by the trainer's own exercises and the base library. `clean` changes
 * the text that is sent.
 */
export function useExerciseSearch(clean = (text: string): string => text) {
  const { searchQuery: text, debouncedQuery, clear: clearText, searchNow } = useDebouncedSearch()
  const region = ref<MuscleRegion>()
  const equipment = ref<number>()
  const type = ref<ExerciseType>()

  const search = computed<ExerciseSearchParams>(() => ({
    searchTerm: clean(debouncedQuery.value) || undefined,
    muscleGroupIds: muscleGroupIdsForRegion(region.value),
    equipmentTypeId: equipment.value,
    exerciseTypeId: type.value,
  }))
  const isNarrowed = computed(() =>
    Boolean(text.value || region.value || equipment.value || type.value),
  )

  return {
    text,
    clearText,
    searchNow,
    /** True until the search uses the typed text. */
    isTyping: computed(() => text.value !== debouncedQuery.value),
    region,
    equipment,
    type,
    search,
    isNarrowed,
  }
}
