import { useStorage } from '@vueuse/core'
import { computed, readonly, watch } from 'vue'

import { applySystemBarsTheme } from './systemBars'

export type ThemeMode = 'light' | 'dark'

const STORAGE_KEY = 'palvano-theme'
const BROWSER_COLOURS: Record<ThemeMode, string> = { light: '#c96442', dark: '#141413' }
const TRANSITION_TIME = 250

/** Earlier versions stored the mode as JSON, in quotes, and knew "system". */
const readMode = (stored: string): ThemeMode =>
  stored.replace(/["\\]/g, '') === 'dark' ? 'dark' : 'light'

function tidyStoredMode(): void {
  try {
    const stored = localStorage.getItem(STORAGE_KEY)
    if (stored !== null) localStorage.setItem(STORAGE_KEY, readMode(stored))
  } catch {
    // Without storage the theme is light and lasts as long as the page.
  }
}

tidyStoredMode()

export const storedThemeMode = useStorage<ThemeMode>(STORAGE_KEY, 'light', undefined, {
  serializer: { read: readMode, write: String },
  writeDefaults: false,
  flush: 'sync',
})

function applyTheme(mode: ThemeMode): void {
  document.documentElement.dataset.theme = mode
  document.querySelector('meta[name="theme-color"]')?.setAttribute('content', BROWSER_COLOURS[mode])
  applySystemBarsTheme(mode)
}

// For the life of the page: the choice may also change in another tab.
watch(storedThemeMode, applyTheme, { immediate: true, flush: 'sync' })

let transitionEnd: ReturnType<typeof setTimeout> | undefined

function setMode(mode: ThemeMode): void {
  const { classList } = document.documentElement
  classList.add('theme-transitioning')
  storedThemeMode.value = mode
  requestAnimationFrame(() => {
    clearTimeout(transitionEnd)
    transitionEnd = setTimeout(() => classList.remove('theme-transitioning'), TRANSITION_TIME)
  })
}

const mode = readonly(storedThemeMode)
const isDark = computed(() => mode.value === 'dark')

export function useTheme() {
  return {
    mode,
    resolvedTheme: mode,
    isDark,
    setMode,
    toggle: () => setMode(isDark.value ? 'light' : 'dark'),
  }
}
