/*
 * Keeps one mode for the whole page in a module-level ref that the callers of `useTheme` share. It
 * starts from the stored value and changes through `setMode` or an event from another tab. Either
 * way the watcher paints the page, the browser's colour and the native bars synchronously.
 */
import { computed, readonly, ref, watch } from 'vue'

import { deviceValues } from '@/core/webStorage'

import { applySystemBarsTheme } from './systemBars'

export type ThemeMode = 'light' | 'dark'

const STORAGE_KEY = 'palvano-theme'
const BROWSER_COLOURS: Record<ThemeMode, string> = { light: '#c96442', dark: '#141413' }
const TRANSITION_TIME = 250

/** Earlier versions stored the mode as JSON, in quotes, and had a "system" mode. */
const readMode = (stored: string | null): ThemeMode =>
  stored?.replace(/["\\]/g, '') === 'dark' ? 'dark' : 'light'

function store(mode: ThemeMode): void {
  deviceValues.write(STORAGE_KEY, mode)
}

/**
 * Writes the value back in plain form, but leaves the storage empty if nothing was chosen yet.
 */
function readStored(): ThemeMode {
  const stored = deviceValues.read(STORAGE_KEY)
  if (stored !== null) store(readMode(stored))
  return readMode(stored)
}

const mode = ref(readStored())

function applyTheme(mode: ThemeMode): void {
  document.documentElement.dataset.theme = mode
  document.querySelector('meta[name="theme-color"]')?.setAttribute('content', BROWSER_COLOURS[mode])
  applySystemBarsTheme(mode)
}

// Never stopped: the theme may also be changed in another tab.
watch(mode, applyTheme, { immediate: true, flush: 'sync' })
// The tab that writes gets no such event, so tabs don't answer each other. A removed key gives
// null, which means light.
window.addEventListener('storage', ({ key, newValue }) => {
  if (key === STORAGE_KEY) mode.value = readMode(newValue)
})

let transitionEnd: ReturnType<typeof setTimeout> | undefined

/**
 * The class has to be there before the mode changes, since the watcher paints at once. Clearing
 * the old timer gives a second quick toggle its full 250 ms.
 */
function setMode(chosen: ThemeMode): void {
  const { classList } = document.documentElement
  classList.add('theme-transitioning')
  mode.value = chosen
  store(chosen)
  requestAnimationFrame(() => {
    clearTimeout(transitionEnd)
    transitionEnd = setTimeout(() => classList.remove('theme-transitioning'), TRANSITION_TIME)
  })
}

const isDark = computed(() => mode.value === 'dark')

export function useTheme() {
  return {
    mode: readonly(mode),
    resolvedTheme: readonly(mode),
    isDark,
    setMode,
    toggle: () => setMode(isDark.value ? 'light' : 'dark'),
  }
}
