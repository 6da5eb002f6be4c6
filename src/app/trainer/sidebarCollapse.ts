import { useMediaQuery } from '@vueuse/core'
import { readonly, ref, watch } from 'vue'

import { deviceValues } from '@/core/webStorage'

const KEY = 'palvano-sidebar-collapsed'

const isCollapsed = ref(deviceValues.read(KEY) === 'true')

function setCollapsed(value: boolean): void {
  isCollapsed.value = value
  deviceValues.write(KEY, String(value))
}

const collapse = (): void => setCollapsed(true)

// Whoever has had a narrow window keeps the room: only they themselves open the sidebar again.
watch(useMediaQuery('(max-width: 1023px)'), (isNarrow) => isNarrow && collapse(), {
  immediate: true,
})

export const useSidebarCollapse = () => ({
  isCollapsed: readonly(isCollapsed),
  toggle: () => setCollapsed(!isCollapsed.value),
  collapse,
  expand: () => setCollapsed(false),
})
