import { useMediaQuery, useStorage } from '@vueuse/core'
import { readonly, watch } from 'vue'

const isCollapsed = useStorage('palvano-sidebar-collapsed', false, undefined, {
  writeDefaults: false,
  flush: 'sync',
})

function collapse(): void {
  isCollapsed.value = true
}

function expand(): void {
  isCollapsed.value = false
}

function toggle(): void {
  isCollapsed.value = !isCollapsed.value
}

// Whoever has had a narrow window keeps the room: only they themselves open the sidebar again.
watch(useMediaQuery('(max-width: 1023px)'), (isNarrow) => isNarrow && collapse(), {
  immediate: true,
})

export const useSidebarCollapse = () => ({
  isCollapsed: readonly(isCollapsed),
  toggle,
  collapse,
  expand,
})
