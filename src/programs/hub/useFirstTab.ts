import { computed, watch, type Ref } from 'vue'

import { useActivePrograms, useDraftPrograms } from '../queries'
import { PAGE_SIZE } from './pageSize'

export type HubTab = 'active' | 'drafts' | 'templates' | 'archive'

/** Opens the tab with templates if there are no programs yet. Decided once, after the first answer. */
export function useFirstTab(tab: Ref<HubTab>): void {
  const firstPage = { page: 1, pageSize: PAGE_SIZE }
  const { data: active } = useActivePrograms(firstPage)
  const { data: drafts } = useDraftPrograms(firstPage)
  const count = computed(
    () => active.value && drafts.value && active.value.totalCount + drafts.value.totalCount,
  )
  const begin = (): void => {
    if (count.value === 0) tab.value = 'templates'
  }
  if (count.value === undefined) watch(count, begin, { once: true })
  else begin()
}
