import { useMediaQuery } from '@vueuse/core'
import { computed, ref, watch } from 'vue'

import { deviceValues } from '@/core/webStorage'

const KEY = 'palvano-sidebar-collapsed'

const isChosen = ref(deviceValues.read(KEY) === 'true')
/** Expanded for the guided tour, without changing the user's stored choice. */
const isHeldOpen = ref(false)
const isCollapsed = computed(() => isChosen.value && !isHeldOpen.value)

function setCollapsed(value: boolean): void {
  isChosen.value = value
  deviceValues.write(KEY, String(value))
}

const collapse = (): void => setCollapsed(true)

// A narrow window collapses the sidebar; it stays so until the user expands it.
watch(useMediaQuery('(max-width: 1023px)'), (isNarrow) => isNarrow && collapse(), {
  immediate: true,
})

export const useSidebarCollapse = () => ({
  isCollapsed,
  toggle: () => setCollapsed(!isCollapsed.value),
  collapse,
  expand: () => setCollapsed(false),
  holdOpen: (isHeld: boolean) => (isHeldOpen.value = isHeld),
})
