/*
 * Resizes a real window across the 1023 px limit and checks both the shared state and what is
 * stored.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

test('a narrow window collapses the sidebar for good', async () => {
  localStorage.removeItem('palvano-sidebar-collapsed')
  await page.viewport(1024, 800)
  // Imported only now, since the module reads the storage and the window's width while it loads.
  const { useSidebarCollapse } = await import('./sidebarCollapse')
  const { isCollapsed, expand } = useSidebarCollapse()
  expect(isCollapsed.value).toBe(false)

  await page.viewport(1023, 800)
  await vi.waitFor(() => expect(isCollapsed.value).toBe(true))
  await page.viewport(1440, 800)
  // Widening doesn't expand it again: only a match of the media query changes the choice.
  expect(isCollapsed.value).toBe(true)
  expect(localStorage.getItem('palvano-sidebar-collapsed')).toBe('true')

  expand()
  expect(localStorage.getItem('palvano-sidebar-collapsed')).toBe('false')
})
