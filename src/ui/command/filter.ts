import { createContext, useFilter } from 'reka-ui'
import { computed, reactive, watch } from 'vue'

export interface CommandFilterState {
  search: string
  filtered: {
    /** The number of matching items. */
    count: number
    /** Item id → 1 when it matches the search, 0 when not. */
    items: Map<string, 0 | 1>
    /** Ids of the groups with a matching item. */
    groups: Set<string>
  }
}

/** Tests whether a text contains another, ignoring case and accents. */
export const useTextSearch = () => useFilter({ sensitivity: 'base' }).contains

export function createCommandFilter() {
  const contains = useTextSearch()
  const itemTexts = reactive(new Map<string, string>())
  const groupItems = reactive(new Map<string, Set<string>>())
  const matches = reactive(new Map<string, 0 | 1>())

  // Items added after the last search count as matches: they may be its results from the service.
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
      // Phone keyboards add a space after completed words.
      const wanted = search.trim()
      for (const [item, text] of itemTexts) matches.set(item, contains(text, wanted) ? 1 : 0)
    },
  )

  return { state, itemTexts, groupItems }
}

export const [useCommand, provideCommand] =
  createContext<ReturnType<typeof createCommandFilter>>('Command')

export const [useCommandGroup, provideCommandGroup] = createContext<{ id: string }>('CommandGroup')
