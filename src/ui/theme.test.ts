/*
 * Checks the theme in this page and in an iframe of the same origin, which plays a second tab: it
 * shares the storage, raises storage events here and can load its own copy of the module. The mode
 * lives in the module, so it outlasts a test and has to be set back.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { installSystemBars } from './systemBars'
import { useTheme } from './theme'

const KEY = 'palvano-theme'
const root = document.documentElement
const browserColour = document.createElement('meta')
browserColour.name = 'theme-color'
const otherTab = document.createElement('iframe')

beforeEach(() => {
  document.head.append(browserColour)
  document.body.append(otherTab)
})
afterEach(() => {
  // Comes before the storage is cleared, since `setMode` writes to it.
  useTheme().setMode('light')
  localStorage.clear()
  browserColour.remove()
  otherTab.remove()
})

test('toggling repaints the page, the browser and the bars of a native shell', async () => {
  const { isDark, toggle } = useTheme()
  const paintBars = vi.fn()
  installSystemBars(paintBars)

  toggle()

  expect(root.classList).toContain('theme-transitioning')
  expect(isDark.value).toBe(true)
  expect(localStorage.getItem(KEY)).toBe('dark')
  expect(root.dataset.theme).toBe('dark')
  expect(browserColour.content).toBe('#141413')
  // The first call comes from `installSystemBars`, which applies the theme set when the module was
  // loaded; the second comes from the toggle.
  expect(paintBars.mock.calls).toEqual([['light'], ['dark']])
  await vi.waitFor(() => expect(root.classList).not.toContain('theme-transitioning'))

  toggle()
  expect(browserColour.content).toBe('#c96442')
})

test('what else fades changes its colours at once with the theme', () => {
  const button = document.createElement('button')
  button.className = 'press-md bg-card'
  document.body.append(button)
  expect(getComputedStyle(button).backgroundColor).toBe('rgb(255, 254, 250)')

  useTheme().toggle()

  // Read without waiting: if the button's own transition ran, the computed colour would still be
  // the old one.
  expect(getComputedStyle(button).backgroundColor).toBe('rgb(31, 30, 28)')
  button.remove()
})

test('follows a choice made in another tab', async () => {
  // A browser sends storage events only to other documents, so the write has to come from the
  // iframe.
  otherTab.contentWindow?.localStorage.setItem(KEY, 'dark')

  await vi.waitFor(() => expect(root.dataset.theme).toBe('dark'))
  expect(useTheme().mode.value).toBe('dark')
  expect(browserColour.content).toBe('#141413')
})

// With nothing stored, nothing is written. Other values are rewritten in plain form: '"dark"'
// becomes 'dark', and 'system' becomes 'light'.
test.each([
  [null, 'light', null],
  ['dark', 'dark', 'dark'],
  ['"dark"', 'dark', 'dark'],
  ['"light"', 'light', 'light'],
  ['system', 'light', 'light'],
])('with %s stored a page starts %s', async (stored, theme, storedAfterwards) => {
  if (stored !== null) localStorage.setItem(KEY, stored)
  const loaded = new Promise((resolve) => otherTab.addEventListener('load', resolve))
  otherTab.srcdoc = '<script type="module" src="/src/ui/theme.ts"></script>'
  // Module scripts run before the load event, so the theme has been applied by then.
  await loaded
  expect(otherTab.contentDocument?.documentElement.dataset.theme).toBe(theme)
  expect(localStorage.getItem(KEY)).toBe(storedAfterwards)
})
