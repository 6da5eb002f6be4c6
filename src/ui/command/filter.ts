import { createContext, useFilter } from 'reka-ui'
import { computed, reactive, watch } from 'vue'

export interface CommandFilterState {
  search: string
  filtered: {
    /** How many items match. */
    count: number
    /** Item id → 1 when it matches the search, 0 when not. */
    items: Map<string, 0 | 1>
    /** Ids of the groups with a matching item. */
    groups: Set<string>
  }
}

/** Whether a text contains another, whatever the case and the accents. */
export const useTextSearch = () => useFilter({ sensitivity: 'base' }).contains

export function createCommandFilter() {
  const contains = useTextSearch()
  const itemTexts = reactive(new Map<string, string>())
  const groupItems = reactive(new Map<string, Set<string>>())
  const matches = reactive(new Map<string, 0 | 1>())

  // An item that came after the last search counts as a match: it may be the answer to it.
  const isMatch = (item: string) => itemTexts.has(item) && matches.get(item) !== 0

  const state: CommandFilterState = reactive({
    search: '',
    filtered: {
      items: matches,
      count: computed(() => [...itemTexts.keys()].filter(isMatch).length),
      groups: computed(() => {
        const matching = [...groupItems].filter(([, items]) => [...items].some(isMatch))
        return new Set(matching.map(([group]) => group))
      }),
    },
  })

  watch(
    () => state.search,
    (search) => {
      matches.clear()
      if (!search) return
      // Keyboards of phones put a space after a word they complete.
      const wanted = search.trim()
      for (const [item, text] of itemTexts) matches.set(item, contains(text, wanted) ? 1 : 0)
    },
  )

  return { state, itemTexts, groupItems }
}

export const [useCommand, provideCommand] =
  createContext<ReturnType<typeof createCommandFilter>>('Command')

export const [useCommandGroup, provideCommandGroup] = createContext<{ id: string }>('CommandGroup')
