import { computed, ref, shallowRef, watch } from 'vue'

import { fetchGlobalSearch } from './api'
import { toSearchGroups, type SearchGroup } from './entries'

const SHORTEST_TEXT = 2
const TYPING_PAUSE = 300

/** Searches once the typing pauses. What was typed since ends the search before it. */
export function useGlobalSearch() {
  const text = ref('')
  const answer = shallowRef<{ text: string; groups: SearchGroup[] } | null>(null)
  const isLoading = ref(false)

  async function search(wanted: string, signal: AbortSignal): Promise<void> {
    isLoading.value = true
    try {
      const { categories } = await fetchGlobalSearch(wanted, 5, signal)
      signal.throwIfAborted()
      answer.value = { text: wanted, groups: toSearchGroups(categories) }
    } catch (error) {
      if (signal.aborted) return
      console.error('[Search] API error:', error)
      answer.value = { text: wanted, groups: [] }
    }
    isLoading.value = false
  }

  watch(text, (typed, _before, onCleanup) => {
    if (typed.length < SHORTEST_TEXT) {
      answer.value = null
      isLoading.value = false
      return
    }
    const ending = new AbortController()
    const pause = setTimeout(() => void search(typed, ending.signal), TYPING_PAUSE)
    onCleanup(() => {
      clearTimeout(pause)
      ending.abort()
    })
  })

  return {
    text,
    isLoading,
    groups: computed(() => answer.value?.groups ?? []),
    isNothingFound: computed(() => answer.value?.groups.length === 0 && !isLoading.value),
    /** What is shown answers what stands in the field. */
    isCurrent: computed(() => answer.value?.text === text.value),
  }
}
