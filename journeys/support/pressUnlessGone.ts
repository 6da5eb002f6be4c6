import type { Locator } from '@playwright/test'

/** Presses a retry button, which disappears by itself if an automatic retry succeeds. */
export const pressUnlessGone = (button: Locator): Promise<void> =>
  button.click({ timeout: 3000 }).catch(() => undefined)
