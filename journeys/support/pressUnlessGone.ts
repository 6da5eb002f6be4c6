import type { Locator } from '@playwright/test'

/** For retry buttons, which disappear when an automatic retry succeeds. */
export const pressUnlessGone = (button: Locator): Promise<void> =>
  button.click({ timeout: 3000 }).catch(() => undefined)
